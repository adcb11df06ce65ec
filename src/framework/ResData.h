#pragma once
// ResData is an amount of something: a resource of the wallet or a merge item. Rewards, prices and costs are lists of
// it. Tables write an amount as "101,50" and a list as "101,50;102,10".

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct ResData {
  int id = 0;  // a ResourceId or the id of a merge item; 0 is nothing
  int count = 0;
  bool isMaterCard = false;  // a material card of the card book
  bool operator==(const ResData&) const = default;

  // A text that is no amount is logged and gives nothing; "" and "0" are nothing by intention.
  static ResData Parse(std::string_view config);
  // One entry for each piece, so that every amount keeps its place. None for an empty text.
  static std::optional<std::vector<ResData>> ParseList(std::string_view config);
  // The count as the player reads it: "1,234,567".
  static std::string GetValueTextFormat(const ResData& data);
};
