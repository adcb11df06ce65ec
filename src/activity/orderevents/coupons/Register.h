/*
 * Offers the single call that joins the coupons.
 */
#pragma once

void RegisterCoupons();
