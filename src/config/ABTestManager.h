#pragma once
// ABTestManager knows the player's group in each test that the server runs, and what that group changes. Groups stand
// in the save, their payloads on the device; without a payload the game keeps the numbers of its tables.
//   if (const int price = ABTestManager::Instance().GetDecoNodePriceValue(node.Id); price > 0) return price;
// A value under a test's key in the save's abTestConfig switches a number off, and a switch on.

#include "engine/core/Json.h"
#include "framework/Singleton.h"

class ABTestManager : public Manager<ABTestManager> {
 public:
  void Init();                                          // asks the server; an ABTestRequestFinishEvent follows
  std::string GetConfig(const std::string& key) const;  // a test's payload, or nothing

  // 0 where the test says nothing.
  int GetDecoNodePriceValue(int nodeId) { return GetIntValue("ABTEST_DecoNodePrice", std::to_string(nodeId)); }
  int GetMergeDiamondValue(int mergeId) { return GetIntValue("ABTEST_MergeDiamond", std::to_string(mergeId)); }
  int GetNewbieInitValue(std::string_view typeName) { return GetIntValue("ABTEST_InitDiamond", typeName); }
  bool IsOpenNewbieGift() { return GetBoolValue("ABTEST_NewbieGift", 1); }
  bool IsABTestSummerWatermelon3Gift() { return GetBoolValue("AB_TEST_SUMMER_WATERMELON_3_GIFT", 1); }

 private:
  int GetIntValue(const std::string& key, std::string_view typeName);
  bool GetBoolValue(const std::string& key, int value);
  const Json& Payload(const std::string& key);
  void Assign(const std::string& key, const std::string& group, const std::string& payload);

  std::map<std::string, Json> payloads_;  // those that were asked for, deciphered
};
