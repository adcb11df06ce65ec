/*
 * Declares the free function RegisterMap, which takes no arguments and returns nothing.
 */
#pragma once

void RegisterMap();
