#pragma once
// Named numbers, the icons of resources, avatars, notifications and coupons.

#include "config/tables/Table.h"

namespace Global {

struct GlobalConfigNumber : TableBase {
  int Id = 0;  // row id; not read
  std::string Key;
  std::string Value;  // a number or a text
  std::string Desc;
  FIELDS(GlobalConfigNumber, Id, Key, Value, Desc)
};

struct Item : TableBase {
  int Id = 0;
  std::string Name;  // text key
  int BoostId = 0;
  std::string Image;        // sprite of the small icon, and of the big and reward icons when those are empty
  std::string ImageBig;     // sprite of the big icon
  std::string ImageReward;  // sprite of the reward icon
  int Type = 0;
  std::string AtlasPath;
  FIELDS(Item, Id, Name, BoostId, Image, ImageBig, ImageReward, Type, AtlasPath)
};

struct Avatar : TableBase {
  int Id = 0;
  std::string HeadIconName;  // sprite
  std::string HeadIconAtlas;
  int DefaultHeadIconFrameId = 0;
  bool IsNeedCollect = false;  // offered only once the player has collected it
  FIELDS(Avatar, Id, HeadIconName, HeadIconAtlas, DefaultHeadIconFrameId, IsNeedCollect)
};

struct AvatarFrame : TableBase {
  int Id = 0;
  std::string HeadIconFrameName;  // sprite
  std::string HeadIconFrameAtlas;
  int HeadIconFrameType = 0;  // rank; a chosen frame shows when it ranks above the head's own
  FIELDS(AvatarFrame, Id, HeadIconFrameName, HeadIconFrameAtlas, HeadIconFrameType)
};

struct BalloonReward : TableBase {
  int Id = 0;
  ListColumn<int> RvRewardID;
  ListColumn<int> RvRewardNum;
  ListColumn<int> Weight;
  FIELDS(BalloonReward, Id, RvRewardID, RvRewardNum, Weight)
};

struct PushNotification : TableBase {
  int Id = 0;
  std::string Type;
  std::string Text;  // text key
  int TimeInDay = 0;
  int TimeInSecond = 0;  // from scheduling to the notification
  FIELDS(PushNotification, Id, Type, Text, TimeInDay, TimeInSecond)
};

struct MultipleOrderRewardConfig : TableBase {
  int Id = 0;                    // also the resource id of the coupon
  ListColumn<int> MultiType;     // kinds of reward that it multiplies
  ListColumn<float> MultiValue;  // factor of each kind
  int Time = 0;                  // seconds that it runs; it ends with the coupon day
  bool CanKeep = false;          // it may be kept for later
  int EachDayRefreshTime = 0;    // hour (UTC) at which a coupon day begins
  std::string DescribeText;      // text key
  FIELDS(MultipleOrderRewardConfig, Id, MultiType, MultiValue, Time, CanKeep, EachDayRefreshTime, DescribeText)
};

}  // namespace Global
