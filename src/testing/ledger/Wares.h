#pragma once
// Wares are what money buys and what a video pays. By the row of the tables they say which goods have to arrive, and
// the Ledger compares them with those that do. A feature that sells something adds its row to Wares.cpp.

#include "economy/AdHooks.h"
#include "economy/StoreHooks.h"
#include "framework/ResData.h"

std::vector<ResData> GoodsOf(const Purchase& purchase);  // just before its delivery, which may empty the bank it sells
std::vector<ResData> GoodsOf(std::string_view placement, const Json& subject);  // of a video

// An event that is over pays energy in place of its own goods.
bool BelongsToAnEvent(int good);

// Goods that live events keep for themselves, beside the wallet and the main board: items that wait for a board of
// their own, and the points of all passes.
std::map<int, int> KeptByEvents();
