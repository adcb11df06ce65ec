/*
 * Declares the one call that connects the network managers.
 */
#pragma once

void RegisterNet();
