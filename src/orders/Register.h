/*
 * One entry point that hooks up the orders without pulling in their headers.
 */
#pragma once

void RegisterOrders();
