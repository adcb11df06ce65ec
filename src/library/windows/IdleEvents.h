/*
 * Holds event names as compile-time text, with nothing that runs. Each is an inline constexpr
 * string_view over a literal, so all translation units share one object and the text lasts as long
 * as the program. As string_view compares characters, the text and not the identifier tells two
 * events apart. An identifier can be defined only once per translation unit in this namespace, so
 * a name that moves has to leave here.
 */
#pragma once
// Names of events that nobody sends or hears. Who needs one moves it to framework/events/EventEnum.h.

#include <string_view>

namespace EventEnum {

// Battle passes
inline constexpr std::string_view BATTLE_PASS_II_PURCHASE_UNLOCK = "BATTLE_PASS_II_PURCHASE_UNLOCK";
// BATTLE_PASS_II is also the start of the III name. A test for the second pass by prefix has to
// include the underscore after the numeral.
inline constexpr std::string_view BATTLE_PASS_III_PURCHASE_UNLOCK = "BATTLE_PASS_III_PURCHASE_UNLOCK";
inline constexpr std::string_view BATTLE_PASS_PURCHASE_UNLOCK = "BATTLE_PASS_PURCHASE_UNLOCK";

// Merge boards
inline constexpr std::string_view MERGE_BORAD_REFRESH_ALL_CD = "MERGE_BORAD_REFRESH_ALL_CD";
inline constexpr std::string_view BALLOON_RESET = "BALLOON_RESET";

// Orders
inline constexpr std::string_view EXTRA_ORDER_REWARD_COUPON_USE_PAY_COUPON = "EXTRA_ORDER_REWARD_COUPON_USE_PAY_COUPON";

// Start, login and loading
inline constexpr std::string_view UPDATE_ASSETS_COMPLATE = "UPDATE_ASSETS_COMPLATE";
inline constexpr std::string_view LOGIN_COMPLATE = "LOGIN_COMPLATE";
inline constexpr std::string_view LOADING_PROGRESS = "LOADING_PROGRESS";
inline constexpr std::string_view DOWNLOAD_FINISH = "DOWNLOAD_FINISH";
inline constexpr std::string_view SCREEN_ORIENTATION_CHANGED = "SCREEN_ORIENTATION_CHANGED";

// Home, wallet and energy
inline constexpr std::string_view RoomAnimationEnd = "RoomAnimationEnd";
// The texts switch to mixed case here. Comparison is case-sensitive, so UpdateRedPoint and
// UPDATE_RED_POINT would be two different events.
inline constexpr std::string_view UpdateRedPoint = "UpdateRedPoint";
inline constexpr std::string_view AddRecoverCoinStar = "AddRecoverCoinStar";
inline constexpr std::string_view AddFishpondToken = "AddFishpondToken";
inline constexpr std::string_view WORLD_MAINUI_SWITCH = "WORLD_MAINUI_SWITCH";

// Player profile
inline constexpr std::string_view DAILY_RANK_UPDATE = "DAILY_RANK_UPDATE";

// Decoration world
inline constexpr std::string_view GET_DECORATION_REWARD = "GET_DECORATION_REWARD";
inline constexpr std::string_view REMOVE_BUILDING_INFO = "REMOVE_BUILDING_INFO";
inline constexpr std::string_view LACK_BUILDING_RESOURCES = "LACK_BUILDING_RESOURCES";

// Daily rewards and tasks
inline constexpr std::string_view TASKBOX_PLAYANIM = "TASKBOX_PLAYANIM";
inline constexpr std::string_view SURPRISE_REFRESH = "SURPRISE_REFRESH";

// Mini games
inline constexpr std::string_view ASMR_BEGIN_DOWNLOAD = "ASMR_BEGIN_DOWNLOAD";
// End is in mixed case, and so it is in the DIG_TRENCH, FISH_EAT_FISH, ONE_PATH and CONNECT_LINE
// names. A text put together as a prefix plus _END_DOWNLOAD would match none of them.
inline constexpr std::string_view ASMR_End_DOWNLOAD = "ASMR_End_DOWNLOAD";
inline constexpr std::string_view ASMR_DOWNLOAD_PROGRESS = "ASMR_DOWNLOAD_PROGRESS";
// The same three steps, begin, end and progress, come back for each game with its own prefix. No
// name covers all games, so code that follows downloads in general has to know each prefix.
inline constexpr std::string_view DIG_TRENCH_BEGIN_DOWNLOAD = "DIG_TRENCH_BEGIN_DOWNLOAD";
inline constexpr std::string_view DIG_TRENCH_End_DOWNLOAD = "DIG_TRENCH_End_DOWNLOAD";
inline constexpr std::string_view DIG_TRENCH_DOWNLOAD_PROGRESS = "DIG_TRENCH_DOWNLOAD_PROGRESS";
inline constexpr std::string_view FISH_EAT_FISH_BEGIN_DOWNLOAD = "FISH_EAT_FISH_BEGIN_DOWNLOAD";
inline constexpr std::string_view FISH_EAT_FISH_End_DOWNLOAD = "FISH_EAT_FISH_End_DOWNLOAD";
inline constexpr std::string_view FISH_EAT_FISH_DOWNLOAD_PROGRESS = "FISH_EAT_FISH_DOWNLOAD_PROGRESS";
inline constexpr std::string_view ONE_PATH_BEGIN_DOWNLOAD = "ONE_PATH_BEGIN_DOWNLOAD";
inline constexpr std::string_view ONE_PATH_End_DOWNLOAD = "ONE_PATH_End_DOWNLOAD";
inline constexpr std::string_view ONE_PATH_DOWNLOAD_PROGRESS = "ONE_PATH_DOWNLOAD_PROGRESS";
inline constexpr std::string_view CONNECT_LINE_BEGIN_DOWNLOAD = "CONNECT_LINE_BEGIN_DOWNLOAD";
inline constexpr std::string_view CONNECT_LINE_End_DOWNLOAD = "CONNECT_LINE_End_DOWNLOAD";
inline constexpr std::string_view CONNECT_LINE_DOWNLOAD_PROGRESS = "CONNECT_LINE_DOWNLOAD_PROGRESS";
// The three download steps again, but without underscores. Putting another prefix before
// _BEGIN_DOWNLOAD doesn't produce this text.
inline constexpr std::string_view StimulateBeginDownload = "StimulateBeginDownload";
inline constexpr std::string_view StimulateEndDownload = "StimulateEndDownload";
inline constexpr std::string_view StimulateDownloadProgress = "StimulateDownloadProgress";
// Separate from UpdateRedPoint above: neither text contains the other.
inline constexpr std::string_view StimulateRefreshRedPoint = "StimulateRefreshRedPoint";
inline constexpr std::string_view CONNECTLINE_SUCCESS = "ONE_PATH_BEGIN_DOWNLOAD";
// CONNECTLINE is one word here but CONNECT_LINE in the download names, so a search for one
// spelling misses the other.
inline constexpr std::string_view CONNECTLINE_FAILED = "CONNECTLINE_FAILED";
inline constexpr std::string_view ASMR_Entry = "ASMR_Entry";
inline constexpr std::string_view ASMR_Reminder = "ASMR_Reminder";

// Live events
inline constexpr std::string_view HOTEL_PURCHASE_SUCCESS = "HOTEL_PURCHASE_SUCCESS";
inline constexpr std::string_view HOTEL_CLAIM_FREE_SUCCESS = "HOTEL_CLAIM_FREE_SUCCESS";
inline constexpr std::string_view GIFTBAGLINK_OPEN_REFRESH = "GIFTBAGLINK_OPEN_REFRESH";
inline constexpr std::string_view GIFTBAGLINK_GET_REWARD = "GIFTBAGLINK_GET_REWARD";
inline constexpr std::string_view GIFTBAGLINK_PURCHASE_REFRESH = "GIFTBAGLINK_PURCHASE_REFRESH";
inline constexpr std::string_view TASKASSIST_PURCHASE_REFRESH = "TASKASSIST_PURCHASE_REFRESH";
inline constexpr std::string_view GARAGE_CLEANUP_PURCHASE_REFRESH = "GARAGE_CLEANUP_PURCHASE_REFRESH";
// GIFT_BAG is written with an underscore here and GIFTBAGLINK without, so no single prefix finds
// both families.
inline constexpr std::string_view GIFT_BAG_BUY_BETTER_PURCHASE_REFRESH = "GIFT_BAG_BUY_BETTER_PURCHASE_REFRESH";
inline constexpr std::string_view GIFT_BAG_SEND_ONE_PURCHASE_REFRESH = "GIFT_BAG_SEND_ONE_PURCHASE_REFRESH";
inline constexpr std::string_view MASTERCARD_PURCHASE = "MASTERCARD_PURCHASE";
inline constexpr std::string_view MASTERCARD_GETREWARD = "MASTERCARD_GETREWARD";
// Three names of this family end in REFRESH. The word before it, PURCHASE, UI or VALUE, tells them
// apart.
inline constexpr std::string_view PIGBANK_PURCHASE_REFRESH = "PIGBANK_PURCHASE_REFRESH";
inline constexpr std::string_view PIGBANK_UI_REFRESH = "PIGBANK_UI_REFRESH";
inline constexpr std::string_view PIGBANK_VALUE_REFRESH = "PIGBANK_VALUE_REFRESH";
inline constexpr std::string_view PIGBANK_SHOW_BUTTON = "PIGBANK_SHOW_BUTTON";
inline constexpr std::string_view PIGBANK_INITIMAGE = "PIGBANK_INITIMAGE";
// GARAGE_CLEANUP_PURCHASE_REFRESH belongs to the same family but stands further up among the
// purchase names. Look in both places before moving the family.
inline constexpr std::string_view GARAGE_CLEANUP_TURNIN = "GARAGE_CLEANUP_TURNIN";
inline constexpr std::string_view GARAGE_CLEANUP_LevelFinish = "GARAGE_CLEANUP_LevelFinish";
inline constexpr std::string_view GARAGE_CLEANUP_Finish = "GARAGE_CLEANUP_Finish";
inline constexpr std::string_view EASTER_CLAIM = "EASTER_CLAIM";
inline constexpr std::string_view EASTER_PACK_BEGIN = "EASTER_PACK_BEGIN";
inline constexpr std::string_view EASTER_PACK_REFRESH = "EASTER_PACK_REFRESH";
// Finish is in mixed case although BEGIN and REFRESH of the same family are in capitals.
// GARAGE_CLEANUP_Finish does the same.
inline constexpr std::string_view EASTER_PACK_Finish = "EASTER_PACK_Finish";
inline constexpr std::string_view MERMAID_PURCHASE_SUCCESS = "MERMAID_PURCHASE_SUCCESS";
inline constexpr std::string_view RefreshWinStreak = "RefreshWinStreak";
// RefreshWinStreak is the start of this text, so starts_with on the shorter name would accept
// both. Compare the whole text.
inline constexpr std::string_view RefreshWinStreakProgress = "RefreshWinStreakProgress";
inline constexpr std::string_view THREE_GIFT_PURCHASE_SUCCESS = "THREE_GIFT_PURCHASE_SUCCESS";
inline constexpr std::string_view WEEKLYCARD_PURCHASE = "WEEKLYCARD_PURCHASE";
inline constexpr std::string_view WEEKLYCARD_GETREWARD = "WEEKLYCARD_GETREWARD";
inline constexpr std::string_view KEEPPET_GIFT_PURCHASE = "KEEPPET_GIFT_PURCHASE";
inline constexpr std::string_view OPTIONAL_GIFT_SELECT = "OPTIONAL_GIFT_SELECT";
inline constexpr std::string_view OPTIONAL_GIFT_PURCHASE_SUCCESS = "OPTIONAL_GIFT_PURCHASE_SUCCESS";
inline constexpr std::string_view BUTTERFLY_WORKSHOP_PURCHASE = "BUTTERFLY_WORKSHOP_PURCHASE";
inline constexpr std::string_view GARDEN_TREASURE_PURCHASE = "GARDEN_TREASURE_PURCHASE";
inline constexpr std::string_view OnSummerWatermelonTwoGiftBuySuc = "OnSummerWatermelonTwoGiftBuySuc";
inline constexpr std::string_view OnSummerWatermelonTwoIllustrateClaim = "OnSummerWatermelonTwoIllustreteClaim";
inline constexpr std::string_view OnSummerWatermelonTwoIllustrateClaimAll = "OnSummerWatermelonTwoIllustrateClaimAll";
inline constexpr std::string_view SUMMER_WATERMELON_ILLUSTRATED_UPDATE = "SUMMER_WATERMELON_ILLUSTRATED_UPDATE";

// Shop and packs
inline constexpr std::string_view Daily_Pack_Begin = "Daily_Pack_Begin";
inline constexpr std::string_view Daily_Pack_REFRESH = "Daily_Pack_REFRESH";
// Not a longer form of Daily_Pack_REFRESH: Time stands in the middle, so neither text contains the
// other.
inline constexpr std::string_view Daily_Pack_Time_REFRESH = "Daily_Pack_Time_REFRESH";
inline constexpr std::string_view Daily_Pack_Finish = "Daily_Pack_Finish";
inline constexpr std::string_view DEATH_PRODUCT_ITEM = "DEATH_PRODUCT_ITEM";

}  // namespace EventEnum
