/*
 * Gives window paths compile-time constants, so a mistyped name fails to compile instead of
 * missing its row at run time. UIManager uses the whole text as the key of its table and compares
 * it with the paths of loaded windows, so matching is exact, letter case included. A constant's
 * own name plays no part in this and often differs from its path. The values view string literals,
 * which live as long as the program, so they can be stored freely. Two constants with the same
 * text would share one row and one loaded window.
 */
#pragma once
// UINameConst names every window by its path: where its template lies, and what it is opened, found and closed by.
//   UIManager::Instance().OpenWindow(UINameConst::UIPopupSet);

#include <string_view>

namespace UINameConst {

inline constexpr std::string_view UILogin = "Home/UILogin";
// Distinct from UILoadingTransition further down, which has a folder of its own and so another row
// and slot.
inline constexpr std::string_view LoadingTransition = "Home/LoadingTransition";
inline constexpr std::string_view UIPopupSet = "Home/UIPopupSet";
// The words stand the other way round in the path. UIManager gives this window special treatment:
// GetCurrentOpenWindowCount counts it while it is in a layer even when inactive, and
// SetCanvasGroupAlpha moves it to (10000, 10000) once it has faded out.
inline constexpr std::string_view UIMainHome = "Home/UIHomeMain";
inline constexpr std::string_view UIPopupUnlockRoom = "Home/UIUnlockRoom";
inline constexpr std::string_view UIMainGroup = "Home/UIMainGroup";
inline constexpr std::string_view UIPopupDaily = "Home/UIPopupDaily";
inline constexpr std::string_view UIContactUs = "Home/UIPopupContactUs";
inline constexpr std::string_view UIPopupLanguage = "Home/UIPopupLanguage";
inline constexpr std::string_view UIPopupRateUs = "Home/UIPopupRateUs";
inline constexpr std::string_view UIPopupLikeUs = "Home/UIPopupLikeUs";
inline constexpr std::string_view UIPopupBox = "Home/UIPopupBox";
inline constexpr std::string_view CloseRoomView = "Home/CloseRoomView";
inline constexpr std::string_view UIPopupNoMoney = "Home/UIPopupNoMoney";
inline constexpr std::string_view UIPopupNewEvent = "Home/UIPopupNewEvent";
inline constexpr std::string_view UIDailyBonus = "Home/UIDailyBonus";
inline constexpr std::string_view UIPopupMail = "Home/UIPopupMail";
inline constexpr std::string_view UIPopupMailList = "Home/UIPopupMailList";
inline constexpr std::string_view UIPopupCompensate = "Home/UIPopupCompensate";
inline constexpr std::string_view UIPopupBuyEnergy = "Home/UIPopupBuyEnergy";
inline constexpr std::string_view UIDecorationMain = "Home/UIDecorationMain";
inline constexpr std::string_view UIDailyRV = "Home/UIDailyRV";
inline constexpr std::string_view UIPopupIcebreakingPack = "Home/UIPopupIcebreakingPack";
inline constexpr std::string_view UIBuyDiamond = "Home/UIBuyDiamond";
inline constexpr std::string_view UIBuyResources = "Home/UIBuyResources";
inline constexpr std::string_view UIPopupNewbieGift = "Home/UIPopupNewbieGift";
inline constexpr std::string_view UIMainRewardItem = "Home/UIMainRewardItem";
inline constexpr std::string_view UIPopupTask = "Home/UIPopupTask";
inline constexpr std::string_view UIPopupTaskHelp = "Home/UIPopupTaskHelp";
// Also the beginning of the path of UIPopupRewardItem. Lookups compare whole strings, so neither
// finds the other.
inline constexpr std::string_view UIPopupReward = "Home/UIPopupReward";
inline constexpr std::string_view UIPopupActivityUnCollectReward = "Home/UIPopupActivityUnCollectReward";
inline constexpr std::string_view UIPopupDailyChallenge = "Home/UIPopupDailyChallenge";
inline constexpr std::string_view UIPopupSetHead = "Home/UIPopupSetHead";
// The last word begins with Ln in both the constant and the path. The path has to keep that
// spelling for as long as the window's row and template use it.
inline constexpr std::string_view UIPopupDiamondLnsufficient = "Home/UIPopupDiamondLnsufficient";
inline constexpr std::string_view UIPopupPayRebateLocal = "Home/UIPopupPayRebateLocal";
inline constexpr std::string_view UIPopupGameTabulation = "Home/UIPopupGameTabulation";
inline constexpr std::string_view UIPopupTaskNewDay = "Home/UIPopupTaskNewDay";
inline constexpr std::string_view UIPopupRewardItem = "Home/UIPopupRewardItem";
// This path and the next differ in their last digit alone, which is enough to give them separate
// rows and separate loaded windows.
inline constexpr std::string_view UIPopupDeleteArchive1 = "Home/UIPopupDeleteArchive1";
inline constexpr std::string_view UIPopupDeleteArchive2 = "Home/UIPopupDeleteArchive2";
inline constexpr std::string_view UINewDailyGift = "Home/UINewDailyGift";
inline constexpr std::string_view UIDecorationPreview = "Home/UIDecorationPreview";

// The constant leaves out the Popup of its path, as do the next three.
inline constexpr std::string_view UISaveProgress = "Common/UIPopupSaveProgress";
// RegisterUI's openNotice takes this one for a notice unless the caller asks for a single button.
// Both paths are opened as UIPopupNoticeController, so the window class of either must be that or
// derive from it.
inline constexpr std::string_view UINotice = "Common/UIPopupNotice";
// The path openNotice takes when oneButton is true. Windows close by path, so closing UINotice
// leaves this one open.
inline constexpr std::string_view UINotice1 = "Common/UIPopupNotice1";
inline constexpr std::string_view UIMsgBox = "Common/UIPopupMsgBox";
inline constexpr std::string_view UIPopupChooseProgress = "Common/UIPopupChooseProgress";
inline constexpr std::string_view UIPopupConfirmProgress = "Common/UIPopupConfirmProgress";
inline constexpr std::string_view UIPopupDiamondReward = "Common/UIPopupDiamondReward";
inline constexpr std::string_view UIPopupLuckyBalloon = "Common/UIPopupLuckyBalloon";
inline constexpr std::string_view UIGuidePortrait = "Common/UIGuidePortrait";
// AppServices' isWaiting looks for this path and answers yes only while the window is loaded and
// its node active.
inline constexpr std::string_view UIWaiting = "Common/Waiting";
inline constexpr std::string_view UIPopupWelcomeBack = "Common/UIPopupWelcomeBack";
// GetCurrentOpenWindowCount counts this window while it is in a layer, shown or not, as it does
// MergeMain and UIMainHome.
inline constexpr std::string_view UICurrencyGroup = "Common/UICurrencyGroup";
inline constexpr std::string_view DebugTmpPanel = "Common/DebugTmpPanel";
inline constexpr std::string_view UICommonTps = "Common/UICommonTps";
// The path's last part is RewardTip, which the constant's name doesn't hint at.
inline constexpr std::string_view UICommonNormalBox = "Common/RewardTip";

// No folder in front, so this is a different key from UINotice, whose path ends in the same word.
inline constexpr std::string_view UILocalNotice = "UIPopupNotice";

inline constexpr std::string_view UIGameGetReward = "UIGame/UIGameGetReward";

inline constexpr std::string_view UIStore = "Shop/UIStore";
inline constexpr std::string_view UIStoreGame = "Shop/UIStoreGame";

inline constexpr std::string_view MergeMain = "Merge/MergeMain";
inline constexpr std::string_view UIPopupMergeInformation = "Merge/UIPopupMergeInformation";
inline constexpr std::string_view UIPopupMergeInformationExplain = "Merge/UIPopupMergeInformationExplain";
inline constexpr std::string_view UIPopupMergePackage = "Merge/UIPopupMergePackage";
inline constexpr std::string_view UIPopupMergeWarning = "Merge/UIPopupMergeWarning";
inline constexpr std::string_view UIPopupMergeLevelTips = "Merge/UIPopupMergeLevelTips";
inline constexpr std::string_view UIPopupMergeLevelTipsShow = "Merge/UIPopupMergeLevelTipsShow";
inline constexpr std::string_view UIPopupMergeCopy = "Merge/UIPopupMergeCopy";
inline constexpr std::string_view UIPopupMergeIncreaseLevel = "Merge/UIPopupMergeIncreaseLevel";
inline constexpr std::string_view UIPopupMergeInSplitLevel = "Merge/UIPopupMergeInSplitLevel";
inline constexpr std::string_view UIPopupCompleteOrder = "Merge/UIPopupCompleteOrder";
inline constexpr std::string_view MergeBoardFull = "Merge/MergeBoardFull";
// CanShowOtherWindows looks for this path: in the game a total of four counted windows still
// allows another when this one is loaded, and otherwise doesn't.
inline constexpr std::string_view MergeResource = "Merge/MergeResource";
inline constexpr std::string_view UIPopupOneOutOfThree = "Merge/UIPopupOneOutOfThree";
inline constexpr std::string_view UIPopupEnergyTorrentStart = "Merge/UIPopupEnergyTorrentStart";
inline constexpr std::string_view UIEnergyTorrentTips = "Merge/UIEnergyTorrentTips";
inline constexpr std::string_view UIPopupEnergyTorrentMain = "Merge/UIPopupEnergyTorrentMain";
inline constexpr std::string_view UIPopupThumbtack = "Merge/UIPopupThumbtack";
// The words are swapped against UIPopupBuyEnergy, which is in the Home folder; taking one constant
// for the other compiles and asks for the wrong window.
inline constexpr std::string_view UIPopupEnergyBuy = "Merge/UIPopupEnergyBuy";

inline constexpr std::string_view UIPopupPigBox = "Activity/PigBox/UIPopupPigBox";
inline constexpr std::string_view UIPigBoxHelp = "Activity/PigBox/UIPigBoxHelp";

inline constexpr std::string_view UIStory = "UIStory/UIStory";

inline constexpr std::string_view UIConchMusicStart = "Activity/ConchMusic/UIConchMusicStart";
inline constexpr std::string_view UIConchMusicMain = "Activity/ConchMusic/UIConchMusicMain";
inline constexpr std::string_view UIConchMusicStartPreview = "Activity/ConchMusic/UIConchMusicStartPreview";
inline constexpr std::string_view UIConchMusicLeaderBoardMain = "Activity/ConchMusic/UIConchMusicLeaderBoardMain";

// First of three sets of nine constants. Their last parts repeat from set to set, so the folder is
// the only thing that tells the windows apart, here BattlePassOne although the constants carry no
// number.
inline constexpr std::string_view UIBattlePassMain = "Activity/BattlePassOne/UIBattlePassMain";
inline constexpr std::string_view UIBattlePassReward = "Activity/BattlePassOne/UIBattlePassReward";
inline constexpr std::string_view UIPopupBattlePassAddDay = "Activity/BattlePassOne/UIPopupBattlePassAddDay";
inline constexpr std::string_view UIPopupBattlePassBuyNew1 = "Activity/BattlePassOne/UIPopupBattlePassBuyNew1";
inline constexpr std::string_view UIPopupBattlePassBuyNew2 = "Activity/BattlePassOne/UIPopupBattlePassBuyNew2";
inline constexpr std::string_view UIPopupBattlePassRefresh = "Activity/BattlePassOne/UIPopupBattlePassRefresh";
inline constexpr std::string_view UIPopupBattlePassStart = "Activity/BattlePassOne/UIPopupBattlePassStart";
inline constexpr std::string_view UIPopupBattlePassEnd = "Activity/BattlePassOne/UIPopupBattlePassEnd";
inline constexpr std::string_view UIPopupBattlePassEndBuy = "Activity/BattlePassOne/UIPopupBattlePassEndBuy";

// The II is in the constant and in the folder but not in the last part: the paths of
// UIBattlePassIIMain and UIBattlePassMain both end in UIBattlePassMain. WindowInfo can name a
// controller for a window whose class isn't named after its path.
inline constexpr std::string_view UIBattlePassIIMain = "Activity/BattlePassII/UIBattlePassMain";
inline constexpr std::string_view UIBattlePassIIReward = "Activity/BattlePassII/UIBattlePassReward";
inline constexpr std::string_view UIPopupBattlePassIIAddDay = "Activity/BattlePassII/UIPopupBattlePassAddDay";
inline constexpr std::string_view UIPopupBattlePassIIBuyNew1 = "Activity/BattlePassII/UIPopupBattlePassBuyNew1";
inline constexpr std::string_view UIPopupBattlePassIIBuyNew2 = "Activity/BattlePassII/UIPopupBattlePassBuyNew2";
inline constexpr std::string_view UIPopupBattlePassIIRefresh = "Activity/BattlePassII/UIPopupBattlePassRefresh";
inline constexpr std::string_view UIPopupBattlePassIIStart = "Activity/BattlePassII/UIPopupBattlePassStart";
inline constexpr std::string_view UIPopupBattlePassIIEnd = "Activity/BattlePassII/UIPopupBattlePassEnd";
inline constexpr std::string_view UIPopupBattlePassIIEndBuy = "Activity/BattlePassII/UIPopupBattlePassEndBuy";

inline constexpr std::string_view UIBattlePassIIIMain = "Activity/BattlePassIII/UIBattlePassMain";
inline constexpr std::string_view UIBattlePassIIIReward = "Activity/BattlePassIII/UIBattlePassReward";
inline constexpr std::string_view UIPopupBattlePassIIIAddDay = "Activity/BattlePassIII/UIPopupBattlePassAddDay";
inline constexpr std::string_view UIPopupBattlePassIIIBuyNew1 = "Activity/BattlePassIII/UIPopupBattlePassBuyNew1";
inline constexpr std::string_view UIPopupBattlePassIIIBuyNew2 = "Activity/BattlePassIII/UIPopupBattlePassBuyNew2";
inline constexpr std::string_view UIPopupBattlePassIIIRefresh = "Activity/BattlePassIII/UIPopupBattlePassRefresh";
inline constexpr std::string_view UIPopupBattlePassIIIStart = "Activity/BattlePassIII/UIPopupBattlePassStart";
inline constexpr std::string_view UIPopupBattlePassIIIEnd = "Activity/BattlePassIII/UIPopupBattlePassEnd";
inline constexpr std::string_view UIPopupBattlePassIIIEndBuy = "Activity/BattlePassIII/UIPopupBattlePassEndBuy";

// The template is called UIThreeGift, so look for it by the path and not by the constant.
inline constexpr std::string_view UIPopupMultipleGift = "Activity/MultipleGift/UIThreeGift";

inline constexpr std::string_view MermaidMapBuild = "Activity/Mermaid/MermaidMapBuild";

// Ends like LoadingTransition apart from the UI in front, but lies in UITransition instead of
// Home.
inline constexpr std::string_view UILoadingTransition = "UITransition/UILoadingTransition";

inline constexpr std::string_view UIPopupLimitOrderLine = "Activity/LimitOrderLine/UIPopupLimitOrderLine";

inline constexpr std::string_view UICoinCompetitionMain = "Activity/CoinCompetition/UICoinCompetitionMain";
inline constexpr std::string_view UICoinCompetitionStart = "Activity/CoinCompetition/UICoinCompetitionStart";

// Main is only in the constant; the path repeats the folder's name after UI.
inline constexpr std::string_view UICoinCollectMain = "Activity/CoinCollect/UICoinCollect";
inline constexpr std::string_view UICoinCollectTaskCompleted = "Activity/CoinCollect/UICoinCollectTaskCompleted";

inline constexpr std::string_view UIPopupLimitedTimeOrder = "Activity/LimitTimeOrder/UIPopupLimitedTimeOrder";

inline constexpr std::string_view UIPopupFishPondCleanupSubmit =
    "Activity/FishPondCleanup/UIPopupFishPondCleanupSubmit";
inline constexpr std::string_view UIPopupFishPondCleanupStart = "Activity/FishPondCleanup/UIPopupFishPondCleanupStart";
inline constexpr std::string_view UIFishPondCleanupMain = "Activity/FishPondCleanup/UIFishPondCleanupMain";
inline constexpr std::string_view UIPopupFishPondCleanupHelp = "Activity/FishPondCleanup/UIPopupFishPondCleanupHelp";
inline constexpr std::string_view UIPopupFishPondCleanupEnd = "Activity/FishPondCleanup/UIPopupFishPondCleanupEnd";

inline constexpr std::string_view UIPopupCityRacingEnd = "Activity/CityRacing/UIPopupCityRacingEnd";
inline constexpr std::string_view UIPopupCityRacingPreview = "Activity/CityRacing/UIPopupCityRacingPreview";
inline constexpr std::string_view UIPopupCityRacingStart = "Activity/CityRacing/UIPopupCityRacingStart";
inline constexpr std::string_view UICityRacingMain = "Activity/CityRacing/UICityRacingMain";
inline constexpr std::string_view UICityRacingOpenBox = "Activity/CityRacing/UICityRacingOpenBox";

// Not the window of UIMainCard further down: that one is CardMain/UICard, this one
// Card/UICardMain.
inline constexpr std::string_view UICardMain = "Card/UICardMain";
inline constexpr std::string_view UICardBook = "Card/UICardBook";
inline constexpr std::string_view UICardHelp = "Card/UICardHelp";
inline constexpr std::string_view UICardReward = "Card/UICardReward";
inline constexpr std::string_view UICardRewardBook = "Card/UICardRewardBook";
inline constexpr std::string_view UIOpenCard = "Card/UIOpenCard";

// Lies with the activities and not in the Card folder of the group above.
inline constexpr std::string_view UIPopupCardStart = "Activity/CardCollectionActivity/UIPopupCardStart";

inline constexpr std::string_view UIPopupGiftBagSendOne = "Activity/GiftBagSendOne/UIPopupGiftBagSendOne";

inline constexpr std::string_view UIPopupGiftBagLink = "Activity/GiftBagLink/UIGiftBagLink";

inline constexpr std::string_view UIMultipleOrderRewardGet = "Activity/MultipleOrderReward/UIMultipleOrderRewardGet";

inline constexpr std::string_view UICrazeOrderMain = "Activity/CrazeOrder/UICrazeOrderMain";

inline constexpr std::string_view UITreasureHuntMain = "Activity/TreasureHunt/UITreasureHuntMain";
inline constexpr std::string_view UITreasureHuntHelp = "Activity/TreasureHunt/UITreasureHuntHelp";
inline constexpr std::string_view UIPopupTreasureHuntGift = "Activity/TreasureHunt/UIPopupTreasureHuntGift";
inline constexpr std::string_view UIPopupTreasureHuntStart = "Activity/TreasureHunt/UIPopupTreasureHuntStart";
inline constexpr std::string_view UIPopupMonopolyNoHammer = "Activity/TreasureHunt/UIPopupMonopolyNoHammer";

inline constexpr std::string_view UIShootMouseMain = "Activity/ShootMouse/UIShootMouseMain";
inline constexpr std::string_view UIShootMouseHelp = "Activity/ShootMouse/UIShootMouseHelp";
inline constexpr std::string_view UIPopupShootMouse = "Activity/ShootMouse/UIPopupShootMouse";
inline constexpr std::string_view UIPopupShootMouseTip = "Activity/ShootMouse/UIPopupShootMouseTip";

inline constexpr std::string_view UICatSwimmingStart = "Activity/CatSwimming/UICatSwimmingStart";
inline constexpr std::string_view UICatSwimmingMain = "Activity/CatSwimming/UICatSwimmingMain";
inline constexpr std::string_view UICatSwimmingLeaderBoardMain = "Activity/CatSwimming/UICatSwimmingLeaderBoardMain";

// The folder is CardMain and the window UICard, so a search for UIMainCard finds the constant but
// not the template.
inline constexpr std::string_view UIMainCard = "CardMain/UICard";
inline constexpr std::string_view UIMainCardGift = "CardMain/UICardGift";

inline constexpr std::string_view UIMiniGameLoading = "MiniGame/UIMiniGame/Prefab/UIUIMiniGameLoading";

// ASMR is missing from the last part, though UIASMRFinish has it. The folder is Prefabs, with an
// s, where the path above has Prefab.
inline constexpr std::string_view UIASMRLevel = "MiniGame/ASMR/Prefabs/UILevel";
inline constexpr std::string_view UIASMRFinish = "MiniGame/ASMR/Prefabs/UIASMRFinish";

// Finish in the constant is Success in the path, and the template lies two folders deeper than
// those of ASMR.
inline constexpr std::string_view UIChapterFinish = "MiniGame/MiniGame/PlotScene/Prefabs/UI/UIPlotChapterSuccess";

// In this set Three is part of the constant and of the folder, while the last part leaves it out,
// as the second and third battle pass sets do with their numbers.
inline constexpr std::string_view UIPopupSummerWatermelonThreeMain =
    "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonMain";
inline constexpr std::string_view UIPopupSummerWatermelonThreeStart =
    "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonStart";
inline constexpr std::string_view UISummerWatermelonThreeReward =
    "Activity/SummerWatermelonNormalThree/UISummerWatermelonReward";
inline constexpr std::string_view UIPopupSummerWatermelonThreeGift =
    "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonGift";
inline constexpr std::string_view UIPopupSummerWatermelonThreeEnd =
    "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonEnd";
inline constexpr std::string_view UIPopupSummerWatermelonThreeGiftHelp =
    "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonGiftHelp";
// Both the constant and the path run straight on with a small l in lustrated; template, row and
// key have to agree on it.
inline constexpr std::string_view UIPopupSummerWatermelonThreelustrated =
    "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermelonlustrated";

// Written in capitals, unlike its path, and placed at the end although the window lies in the Home
// folder.
inline constexpr std::string_view UISKIPADS = "Home/UISkipAds";

}  // namespace UINameConst
