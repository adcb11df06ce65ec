/*
 * Gives windows path-like names as compile-time text and declares the one function that hands out
 * their settings. A name is a folder path, a slash and a last part, which in nearly all cases
 * repeats the identifier. IdleWindows pairs such a text with a WindowInfo, so the text links a
 * constant to its row, and whoever changes one has to change the other. The constants need no
 * set-up and can be used even during static initialisation.
 */
#pragma once
// Names of windows that have no template, and their rows of the window table. Who builds one moves its name to
// ui/UINameConst.h and its row to ui/WindowTable.cpp.

#include <span>

#include "ui/UIManager.h"

// Gives a read-only view of pairs of name and settings. A span is a pointer and a length and owns
// nothing, so the rows have to live at least as long as anybody uses the view: static storage does
// that, a local array would not. There is no lookup by key. Finding a window means walking the
// pairs and comparing the first member with the name. Passing the span on is cheap, as no
// WindowInfo is copied with it.
std::span<const std::pair<std::string_view, WindowInfo>> IdleWindows();

namespace UINameConst {

// What counts at run time is the text. The part up to the last slash is the folder, so this one
// splits into Home and UIPreview. The UI at the front is a habit and not a rule: ThemeGroup on the
// next line has none, nor have MergeSplite and MermaidHelp, so windows can't be picked out by that
// prefix.
inline constexpr std::string_view UIPreview = "Home/UIPreview";
inline constexpr std::string_view ThemeGroup = "Home/ThemeGroup";
// Home/UIPopupDownLoad is also the start of the Fail and Finish texts below. Compare whole texts,
// because starts_with on the short one accepts all three. The L is a capital, and as case counts,
// UIPopupDownload would be a different name.
inline constexpr std::string_view UIPopupDownLoad = "Home/UIPopupDownLoad";
inline constexpr std::string_view UIPopupDownLoadFail = "Home/UIPopupDownLoadFail";
inline constexpr std::string_view UIPopupDownLoadFinish = "Home/UIPopupDownLoadFinish";
inline constexpr std::string_view UIPopupRVReward = "Home/UIPopupRVReward";
inline constexpr std::string_view UISpin = "Home/UISpin";
inline constexpr std::string_view UIWeeklyCard = "Home/UIWeeklyCard";
inline constexpr std::string_view UIPopupExchangeEnergy = "Home/UIPopupExchangeEnergy";
inline constexpr std::string_view UIPopupIcebreakingPackLow = "Home/UIPopupIcebreakingPackLow";
inline constexpr std::string_view UIDailyPack = "Home/UIDailyPack";
// The text of UIDailyPack with a 2 added. The two are separate names, but a prefix test for the
// first accepts this one too.
inline constexpr std::string_view UIDailyPack2 = "Home/UIDailyPack2";
inline constexpr std::string_view UIPopupBuyCoin = "Home/UIPopupBuyCoin";
inline constexpr std::string_view UIMasterCard = "Home/UIMasterCard";
// Other turntable windows stand further down under Activity/Turntable. A search for the word finds
// both, and only the folder tells them apart.
inline constexpr std::string_view UITurntable = "Home/UITurntable";
inline constexpr std::string_view UIPopupTaskCenter = "Home/UIPopupTaskCenter";
inline constexpr std::string_view UISealPack = "Home/UISealPack";
inline constexpr std::string_view UIDolphinPack = "Home/UIDolphinPack";
inline constexpr std::string_view UIPopupLevelUpPackage = "Home/UIPopupLevelUpPackage";
// This KeepPet window has its text under Home, while the others are under KeepPet. A filter on
// that folder misses it.
inline constexpr std::string_view UIPopupKeepPetReturn = "Home/UIPopupKeepPetReturn";
inline constexpr std::string_view UIPopupMiniGame = "Home/UIPopupMiniGame";
inline constexpr std::string_view UIBuyDiamondTicket = "Home/UIBuyDiamondTicket";
// The first folder changes here, to Common for two names and then to Merge for five. The order of
// the constants has no effect, since each is defined by itself, so one can be taken out without
// touching its neighbours.
inline constexpr std::string_view UIPopupMysteryGift = "Common/UIPopupMysteryGift";
inline constexpr std::string_view UIPopupRecovery = "Common/UIPopupRecovery";
inline constexpr std::string_view MergeInformationTips = "Merge/MergeInformationTips";
inline constexpr std::string_view MergeSplite = "Merge/MergeSplite";
inline constexpr std::string_view UIPopupOrderReward = "Merge/UIPopupOrderReward";
inline constexpr std::string_view UIPopupSyntheticChainUnlock = "Merge/UIPopupSyntheticChainUnlock";
inline constexpr std::string_view UISurperiseBoxTip = "Merge/UISurperiseBoxTip";
// Texts under Activity have two slashes, where those above have one. In this text they are at
// positions 8 and 21, so rfind leaves UIPopupLevelRankingStart from 22 on, whereas find would
// leave LevelRanking/ in front of it. Split at the last slash, as some names further down have
// three or four.
inline constexpr std::string_view UIPopupLevelRankingStart = "Activity/LevelRanking/UIPopupLevelRankingStart";
inline constexpr std::string_view UIPopupLevelRankingMain = "Activity/LevelRanking/UIPopupLevelRankingMain";
inline constexpr std::string_view UIPopupLevelRankingShow = "Activity/LevelRanking/UIPopupLevelRankingShow";
inline constexpr std::string_view UIClimbTreeStart = "Activity/ClimbTree/UIClimbTreeStart";
inline constexpr std::string_view UIClimbTreeMain = "Activity/ClimbTree/UIClimbTreeMain";
inline constexpr std::string_view UIClimbTreeLeaderBoardMain = "Activity/ClimbTree/UIClimbTreeLeaderBoardMain";
inline constexpr std::string_view UIPopupPayRebate = "Activity/PayRebate/UIPopupPayRebate";
// In this family only Main goes without Popup. The last word doesn't tell whether Popup is there:
// Help has it here, but not in UIEasterHelp.
inline constexpr std::string_view UIPopupGarageCleanupSubmit = "Activity/GarageCleanup/UIPopupGarageCleanupSubmit";
inline constexpr std::string_view UIPopupGarageCleanupStart = "Activity/GarageCleanup/UIPopupGarageCleanupStart";
inline constexpr std::string_view UIGarageCleanupMain = "Activity/GarageCleanup/UIGarageCleanupMain";
inline constexpr std::string_view UIPopupGarageCleanupHelp = "Activity/GarageCleanup/UIPopupGarageCleanupHelp";
inline constexpr std::string_view UIPopupGarageCleanupEnd = "Activity/GarageCleanup/UIPopupGarageCleanupEnd";
// Activity/Easter is also the start of Activity/EasterPack and Activity/Easter2024, which hold
// other windows. A test for this folder needs the closing slash: Activity/Easter/ accepts these
// five names and none of the other two sets.
inline constexpr std::string_view UIEasterHelp = "Activity/Easter/UIEasterHelp";
inline constexpr std::string_view UIEasterMain = "Activity/Easter/UIEasterMain";
inline constexpr std::string_view UIEasterEnd = "Activity/Easter/UIEasterEnd";
inline constexpr std::string_view UIEasterStart = "Activity/Easter/UIEasterStart";
inline constexpr std::string_view UIEasterShop = "Activity/Easter/UIEasterShop";
// The last parts are general here, and only the folder UIMakeover tells which set they belong to.
// All identifiers share one namespace, so a UIGameMain from another folder would need a different
// identifier, although its text would differ anyway. UIPopupGameSelect here and UIPopupGameChoose
// under UIDigTrench are easily mixed up.
inline constexpr std::string_view UIGameMain = "UIMakeover/UIGameMain";
inline constexpr std::string_view UIPopupGameSelect = "UIMakeover/UIPopupGameSelect";
inline constexpr std::string_view UIGameFinish = "UIMakeover/UIGameFinish";
inline constexpr std::string_view UIEasterPack = "Activity/EasterPack/UIEasterPack";
inline constexpr std::string_view UIPopupThreeGift = "Activity/ThreeGift/UIPopupThreeGift";
inline constexpr std::string_view MermaidHelp = "Activity/Mermaid/MermaidHelp";
inline constexpr std::string_view UIPopupMermaidMain = "Activity/Mermaid/UIPopupMermaidMain";
inline constexpr std::string_view UIPopupMermaidStart = "Activity/Mermaid/UIPopupMermaidStart";
inline constexpr std::string_view UIPopupMermaidStartPreview = "Activity/Mermaid/UIPopupMermaidStartPreview";
inline constexpr std::string_view UIPopupMermaidAddDay = "Activity/Mermaid/UIPopupMermaidAddDay";
// Like MermaidHelp and MermaidSlider, this name has no UI in front, while the rest of the folder
// has UIPopup. To find the whole set, go by Activity/Mermaid/ and not by the start of the last
// part.
inline constexpr std::string_view MermaidMapPreview = "Activity/Mermaid/MermaidMapPreview";
inline constexpr std::string_view MermaidSlider = "Activity/Mermaid/MermaidSlider";
inline constexpr std::string_view UIPopupMermaidDouble = "Activity/Mermaid/UIPopupMermaidDouble";
inline constexpr std::string_view UIRecoverCoinMain = "Activity/RecoverCoin/UIRecoverCoinMain";
inline constexpr std::string_view UIRecoverCoinStart = "Activity/RecoverCoin/UIRecoverCoinStart";
inline constexpr std::string_view UIPopupRecoverCoinFinish = "Activity/RecoverCoin/UIPopupRecoverCoinFinish";
inline constexpr std::string_view UIRecoverCoinBuy = "Activity/RecoverCoin/UIRecoverCoinBuy";
inline constexpr std::string_view UIRecoverCoinEnd = "Activity/RecoverCoin/UIRecoverCoinEnd";
inline constexpr std::string_view UIPopupRecoverCoinNewDecoArea = "Activity/RecoverCoin/UIPopupRecoverCoinNewDecoArea";
// The folder is TimeOrder, a word that the identifier doesn't contain. So a path can't be worked
// out from an identifier; it has to be read from the text.
inline constexpr std::string_view UIPopupLimitedTimeTask = "Activity/TimeOrder/UIPopupLimitedTimeTask";
// The folder says SummerWatermelonNormal, but the identifier and the last part leave out Normal.
// In the Bread set below, the extra word is in both. Building the folder from the identifier would
// work there and fail here. The line break before the literal is mere layout: the text is one
// piece without a blank.
inline constexpr std::string_view UIPopupSummerWatermelonMain =
    "Activity/SummerWatermelonNormal/UIPopupSummerWatermelonMain";
inline constexpr std::string_view UIPopupSummerWatermelonStart =
    "Activity/SummerWatermelonNormal/UIPopupSummerWatermelonStart";
inline constexpr std::string_view UISummerWatermelonReward = "Activity/SummerWatermelonNormal/UISummerWatermelonReward";
inline constexpr std::string_view UIPopupSummerWatermelonGift =
    "Activity/SummerWatermelonNormal/UIPopupSummerWatermelonGift";
inline constexpr std::string_view UIPopupSummerWatermelonBreadMain =
    "Activity/SummerWatermelonBread/UIPopupSummerWatermelonBreadMain";
inline constexpr std::string_view UIPopupSummerWatermelonBreadStart =
    "Activity/SummerWatermelonBread/UIPopupSummerWatermelonBreadStart";
inline constexpr std::string_view UISummerWatermelonBreadReward =
    "Activity/SummerWatermelonBread/UISummerWatermelonBreadReward";
inline constexpr std::string_view UIPopupSummerWatermelonBreadGift =
    "Activity/SummerWatermelonBread/UIPopupSummerWatermelonBreadGift";
// The folder itself begins with UI, as do UIMakeover and UIOnePath, whereas ConnectLine, KeepPet
// and Psychology do without. Three of the four last parts here don't mention DigTrench, so a log
// that shows only the last part hides which set a window is from.
inline constexpr std::string_view UIDigTrenchMain = "UIDigTrench/UIDigTrenchMain";
inline constexpr std::string_view UIPopupGameChoose = "UIDigTrench/UIPopupGameChoose";
inline constexpr std::string_view UIPopupGameTimeUp = "UIDigTrench/UIPopupGameTimeUp";
inline constexpr std::string_view UIPopupGameTips = "UIDigTrench/UIPopupGameTips";
// The six names end like those of the RecoverCoin set and in the same order: Main, Start, Finish,
// Buy, End and NewDecoArea. In both sets only Finish and NewDecoArea have Popup. Replacing
// RecoverCoin twice in a text gives its partner: Activity/RecoverCoin/UIRecoverCoinBuy becomes
// Activity/CoinLeaderBoard/UICoinLeaderBoardBuy.
inline constexpr std::string_view UICoinLeaderBoardMain = "Activity/CoinLeaderBoard/UICoinLeaderBoardMain";
inline constexpr std::string_view UICoinLeaderBoardStart = "Activity/CoinLeaderBoard/UICoinLeaderBoardStart";
inline constexpr std::string_view UIPopupCoinLeaderBoardFinish =
    "Activity/CoinLeaderBoard/UIPopupCoinLeaderBoardFinish";
inline constexpr std::string_view UICoinLeaderBoardBuy = "Activity/CoinLeaderBoard/UICoinLeaderBoardBuy";
inline constexpr std::string_view UICoinLeaderBoardEnd = "Activity/CoinLeaderBoard/UICoinLeaderBoardEnd";
inline constexpr std::string_view UIPopupCoinLeaderBoardNewDecoArea =
    "Activity/CoinLeaderBoard/UIPopupCoinLeaderBoardNewDecoArea";
// This path and the next are the deepest in the list, with four slashes. Cutting at the last one
// still gives UIFishEatFishMain, but code that expects at most Activity, a folder and a name would
// take FishDynamic for more than it is.
inline constexpr std::string_view UIFishEatFishMain = "FishEatFish/FishDynamic/Prefabs/UI/UIFishEatFishMain";
inline constexpr std::string_view UIFishEatFishFail = "FishEatFish/FishDynamic/Prefabs/UI/UIFishEatFishFail";
inline constexpr std::string_view UIOnePathMain = "UIOnePath/UIOnePathMain";
inline constexpr std::string_view UIOnePathFail = "UIOnePath/UIOnePathFail";
// Activity/CardCollectionActivity/UICardGift ends in the same last part, so UICardGift alone
// doesn't name one window. Keep the folder in keys and messages.
inline constexpr std::string_view UICardGift = "Card/UICardGift";
// In these seven names the identifier is not the last part of the text: it has Activity added, so
// UICardMainActivity stands for a text that ends in UICardMain. This keeps UICardGiftActivity
// apart from UICardGift within one namespace. Code that needs the last part has to cut it from the
// text.
inline constexpr std::string_view UICardMainActivity = "Activity/CardCollectionActivity/UICardMain";
inline constexpr std::string_view UICardBookActivity = "Activity/CardCollectionActivity/UICardBook";
inline constexpr std::string_view UICardGiftActivity = "Activity/CardCollectionActivity/UICardGift";
inline constexpr std::string_view UICardHelpActivity = "Activity/CardCollectionActivity/UICardHelp";
inline constexpr std::string_view UICardRewardActivity = "Activity/CardCollectionActivity/UICardReward";
inline constexpr std::string_view UICardRewardBookActivity = "Activity/CardCollectionActivity/UICardRewardBook";
inline constexpr std::string_view UIOpenCardActivity = "Activity/CardCollectionActivity/UIOpenCard";
inline constexpr std::string_view UIConnectLineMain = "ConnectLine/UIConnectLineMain";
// The year stands twice in each text of this set, in the folder and in the last part. A set for
// another year has to change both, and the identifiers as well, as they would clash otherwise.
inline constexpr std::string_view UIEaster2024Main = "Activity/Easter2024/UIEaster2024Main";
inline constexpr std::string_view UIPopupEaster2024Preview = "Activity/Easter2024/UIPopupEaster2024Preview";
inline constexpr std::string_view UIPopupEaster2024Start = "Activity/Easter2024/UIPopupEaster2024Start";
inline constexpr std::string_view UIEaster2024MiniGameReward = "Activity/Easter2024/UIEaster2024MiniGameReward";
inline constexpr std::string_view UIPopupEaster2024MiniGame = "Activity/Easter2024/UIPopupEaster2024MiniGame";
inline constexpr std::string_view UIEaster2024Shop = "Activity/Easter2024/UIEaster2024Shop";
inline constexpr std::string_view UIEaster2024LeaderBoardMain = "Activity/Easter2024/UIEaster2024LeaderBoardMain";
inline constexpr std::string_view UIEaster2024Help = "Activity/Easter2024/UIEaster2024Help";
inline constexpr std::string_view UIPopupEaster2024ShopBuy = "Activity/Easter2024/UIPopupEaster2024ShopBuy";
inline constexpr std::string_view UIPopupEaster2024NoEgg = "Activity/Easter2024/UIPopupEaster2024NoEgg";
inline constexpr std::string_view UIPopupGiftBagBuyBetter = "Activity/GiftBagBuyBetter/UIPopupGiftBagBuyBetter";
inline constexpr std::string_view UISnakeLadderMain = "Activity/SnakeLadder/UISnakeLadderMain";
inline constexpr std::string_view UIPopupSnakeLadderPreview = "Activity/SnakeLadder/UIPopupSnakeLadderPreview";
inline constexpr std::string_view UIPopupSnakeLadderStart = "Activity/SnakeLadder/UIPopupSnakeLadderStart";
inline constexpr std::string_view UISnakeLadderShop = "Activity/SnakeLadder/UISnakeLadderShop";
// Ends in Main just like UISnakeLadderMain. A test for that ending therefore finds two windows in
// this folder, as it does for ClimbTree and Easter2024.
inline constexpr std::string_view UISnakeLadderLeaderBoardMain = "Activity/SnakeLadder/UISnakeLadderLeaderBoardMain";
inline constexpr std::string_view UISnakeLadderHelp = "Activity/SnakeLadder/UISnakeLadderHelp";
inline constexpr std::string_view UIPopupSnakeLadderShopBuy = "Activity/SnakeLadder/UIPopupSnakeLadderShopBuy";
inline constexpr std::string_view UIPopupSnakeLadderNoTurntable = "Activity/SnakeLadder/UIPopupSnakeLadderNoTurntable";
inline constexpr std::string_view UIPopupSnakeLadderUseCard = "Activity/SnakeLadder/UIPopupSnakeLadderUseCard";
inline constexpr std::string_view UIPopupShopExtraRewardStart = "Activity/ShopExtraReward/UIPopupShopExtraRewardStart";
inline constexpr std::string_view UIPopupThemeDecorationPreview =
    "Activity/ThemeDecoration/UIPopupThemeDecorationPreview";
inline constexpr std::string_view UIPopupThemeDecorationStart = "Activity/ThemeDecoration/UIPopupThemeDecorationStart";
inline constexpr std::string_view UIThemeDecorationShop = "Activity/ThemeDecoration/UIThemeDecorationShop";
inline constexpr std::string_view UIThemeDecorationLeaderBoardMain =
    "Activity/ThemeDecoration/UIThemeDecorationLeaderBoardMain";
inline constexpr std::string_view UIThemeDecorationHelp = "Activity/ThemeDecoration/UIThemeDecorationHelp";
inline constexpr std::string_view UIPopupThemeDecorationShopBuy =
    "Activity/ThemeDecoration/UIPopupThemeDecorationShopBuy";
inline constexpr std::string_view UIPopupThemeDecorationBuyPreEnd =
    "Activity/ThemeDecoration/UIPopupThemeDecorationBuyPreEnd";
inline constexpr std::string_view UIPopupThemeDecorationMultipleScore =
    "Activity/ThemeDecoration/UIPopupThemeDecorationMultipleScore";
// The second preview of this folder: UIPopupThemeDecorationPreview has Popup, while this one has
// Map and no Popup. Neither text contains the other, so the two can't be confused by a prefix
// test, only by a search for Preview.
inline constexpr std::string_view UIThemeDecorationMapPreview = "Activity/ThemeDecoration/UIThemeDecorationMapPreview";
inline constexpr std::string_view UIStimulateSpineMain = "Stimulate/UIStimulateSpineMain";
inline constexpr std::string_view UIStimulateMergeMain = "Stimulate/UIStimulateMergeMain";
inline constexpr std::string_view UIPopupSlotMachineStart = "Activity/SlotMachine/UIPopupSlotMachineStart";
inline constexpr std::string_view UIPopupSlotMachineMain = "Activity/SlotMachine/UIPopupSlotMachineMain";
inline constexpr std::string_view UIPopupSlotMachineNoSpin = "Activity/SlotMachine/UIPopupSlotMachineNoSpin";
inline constexpr std::string_view UISlotMachineHelp = "Activity/SlotMachine/UISlotMachineHelp";
inline constexpr std::string_view UIMonopolyMain = "Activity/Monopoly/UIMonopolyMain";
inline constexpr std::string_view UIPopupMonopolyPreview = "Activity/Monopoly/UIPopupMonopolyPreview";
inline constexpr std::string_view UIPopupMonopolyStart = "Activity/Monopoly/UIPopupMonopolyStart";
inline constexpr std::string_view UIMonopolyShop = "Activity/Monopoly/UIMonopolyShop";
inline constexpr std::string_view UIMonopolyLeaderBoardMain = "Activity/Monopoly/UIMonopolyLeaderBoardMain";
inline constexpr std::string_view UIMonopolyHelp = "Activity/Monopoly/UIMonopolyHelp";
inline constexpr std::string_view UIPopupMonopolyShopBuy = "Activity/Monopoly/UIPopupMonopolyShopBuy";
inline constexpr std::string_view UIPopupMonopolyNoDice = "Activity/Monopoly/UIPopupMonopolyNoDice";
inline constexpr std::string_view UIPopupMonopolyUseCard = "Activity/Monopoly/UIPopupMonopolyUseCard";
inline constexpr std::string_view UIMonopolyMiniGameReward = "Activity/Monopoly/UIMonopolyMiniGameReward";
inline constexpr std::string_view UIPopupMonopolyMiniGame = "Activity/Monopoly/UIPopupMonopolyMiniGame";
inline constexpr std::string_view UIPopupMonopolyBuyBlock = "Activity/Monopoly/UIPopupMonopolyBuyBlock";
inline constexpr std::string_view UIKeepPetMain = "KeepPet/UIKeepPetMain";
inline constexpr std::string_view UIPopupKeepPetBag = "KeepPet/UIPopupKeepPetBag";
inline constexpr std::string_view UIPopupKeepPetPatrol = "KeepPet/UIPopupKeepPetPatrol";
inline constexpr std::string_view UIPopupKeepPetPatrolReward = "KeepPet/UIPopupKeepPetPatrolReward";
inline constexpr std::string_view UIPopupKeepPetTask = "KeepPet/UIPopupKeepPetTask";
inline constexpr std::string_view UIPopupKeepPetTaskCompleted = "KeepPet/UIPopupKeepPetTaskCompleted";
// UIPopupKeepPetGift, further down, is the start of this text and of UIPopupKeepPetGiftNoPower. In
// the same way Task begins TaskCompleted, and Patrol begins PatrolReward. Match whole texts, or a
// rule meant for the gift window also takes in the two windows with No.
inline constexpr std::string_view UIPopupKeepPetGiftNoDrumsticks = "KeepPet/UIPopupKeepPetGiftNoDrumsticks";
inline constexpr std::string_view UIPopupKeepPetGiftNoPower = "KeepPet/UIPopupKeepPetGiftNoPower";
inline constexpr std::string_view UIPopupKeepPetStart = "KeepPet/UIPopupKeepPetStart";
inline constexpr std::string_view UIKeepPetHelp = "KeepPet/UIKeepPetHelp";
inline constexpr std::string_view UIPopupKeepPetClue = "KeepPet/UIPopupKeepPetClue";
inline constexpr std::string_view UIPopupKeepPetGift = "KeepPet/UIPopupKeepPetGift";
inline constexpr std::string_view UIKeepPetLevelUp = "KeepPet/UIKeepPetLevelUp";
inline constexpr std::string_view UIPopupTreasureMap = "Activity/TreasureMap/UIPopupTreasureMap";
inline constexpr std::string_view UITreasureMapReward = "Activity/TreasureMap/UITreasureMapReward";
inline constexpr std::string_view UIPsychologyMain = "Psychology/UIPsychologyMain";
inline constexpr std::string_view UIPopupExtraEnergyStart = "Activity/ExtraEnergy/UIPopupExtraEnergyStart";
// GiftBag begins three folders: GiftBagBuyBetter, GiftBagProgress and GiftBagDouble. They are
// separate sets, so a filter needs the full folder name. Within this one, the text of Task is the
// start of TaskCompleted.
inline constexpr std::string_view UIPopupGiftBagProgressTask = "Activity/GiftBagProgress/UIPopupGiftBagProgressTask";
inline constexpr std::string_view UIPopupGiftBagProgressTaskCompleted =
    "Activity/GiftBagProgress/UIPopupGiftBagProgressTaskCompleted";
inline constexpr std::string_view UIGiftBagProgressHelp = "Activity/GiftBagProgress/UIGiftBagProgressHelp";
inline constexpr std::string_view UIPopupOptionalGiftMain = "Activity/OptionalGift/UIPopupOptionalGiftMain";
inline constexpr std::string_view UIPopupOptionalGiftSelect = "Activity/OptionalGift/UIPopupOptionalGiftSelect";
inline constexpr std::string_view UIPopupMatreshkas = "Activity/Matreshkas/UIPopupMatreshkas";
inline constexpr std::string_view UIPopupTurntableMain = "Activity/Turntable/UIPopupTurntableMain";
inline constexpr std::string_view UITurntableHelp = "Activity/Turntable/UITurntableHelp";
// Turntable comes twice because the pattern is UIPopup, the set, No and a thing, as in
// UIPopupSlotMachineNoSpin and UIPopupEaster2024NoEgg. Here the set and the thing have the same
// name.
inline constexpr std::string_view UIPopupTurntableNoTurntable = "Activity/Turntable/UIPopupTurntableNoTurntable";
inline constexpr std::string_view UIDiamondRewardMain = "Activity/DiamondReward/UIDiamondRewardMain";
inline constexpr std::string_view UIPopupDiamondRewardBuy = "Activity/DiamondReward/UIPopupDiamondRewardBuy";
inline constexpr std::string_view UIPopupGiftBagDoubleMain = "Activity/GiftBagDouble/UIPopupGiftBagDoubleMain";
inline constexpr std::string_view UIGardenTreasureLeaderBoardMain =
    "Activity/GardenTreasure/UIGardenTreasureLeaderBoardMain";
inline constexpr std::string_view UIPopupGardenTreasureStart = "Activity/GardenTreasure/UIPopupGardenTreasureStart";
inline constexpr std::string_view UIGardenTreasureMain = "Activity/GardenTreasure/UIGardenTreasureMain";
inline constexpr std::string_view UIGardenTreasureHelp = "Activity/GardenTreasure/UIGardenTreasureHelp";
inline constexpr std::string_view UIPopupGardenTreasureGift = "Activity/GardenTreasure/UIPopupGardenTreasureGift";
inline constexpr std::string_view UIPopupGardenTreasureNoItem = "Activity/GardenTreasure/UIPopupGardenTreasureNoItem";
// A folder called UI stands between BlueBlock and the window, which makes three slashes. Looking
// for the first UI in the text would give UI/UIBlueBlockMain and not the last part, so here too
// the last slash is the place to cut.
inline constexpr std::string_view UIBlueBlockMain = "MiniGame/BlueBlock/UI/UIBlueBlockMain";
inline constexpr std::string_view UISaveTheWhalesReward = "Activity/SaveTheWhales/UISaveTheWhalesReward";
inline constexpr std::string_view UIMixMasterMain = "Activity/MixMaster/UIMixMasterMain";
inline constexpr std::string_view UIMixMasterUnlock = "Activity/MixMaster/UIMixMasterUnlock";
inline constexpr std::string_view UIPopupMixMasterTaskCompleted = "Activity/MixMaster/UIPopupMixMasterTaskCompleted";
inline constexpr std::string_view UIPopupMixMasterShop = "Activity/MixMaster/UIPopupMixMasterShop";
inline constexpr std::string_view UIPopupMixMasterList = "Activity/MixMaster/UIPopupMixMasterList";
inline constexpr std::string_view UIMixMasterMakeSuccess = "Activity/MixMaster/UIMixMasterMakeSuccess";
inline constexpr std::string_view UIPopupMixMasterPreview = "Activity/MixMaster/UIPopupMixMasterPreview";
// Success and failure have a name each and not one window name with a flag, so settings that both
// should share have to be given for both.
inline constexpr std::string_view UIMixMasterMakeFailed = "Activity/MixMaster/UIMixMasterMakeFailed";
inline constexpr std::string_view UITurtlePangMain = "Activity/TurtlePang/UITurtlePangMain";
inline constexpr std::string_view UITurtlePangShop = "Activity/TurtlePang/UITurtlePangShop";
inline constexpr std::string_view UIPopupTurtlePangPreview = "Activity/TurtlePang/UIPopupTurtlePangPreview";
inline constexpr std::string_view UIPopupTurtlePangShopBuy = "Activity/TurtlePang/UIPopupTurtlePangShopBuy";
inline constexpr std::string_view UITurtlePangGiftBag = "Activity/TurtlePang/UITurtlePangGiftBag";
inline constexpr std::string_view UIPopupTurtlePangNoItem = "Activity/TurtlePang/UIPopupTurtlePangNoItem";
inline constexpr std::string_view UIStarrySkyCompassMain = "Activity/StarrySkyCompass/UIStarrySkyCompassMain";
inline constexpr std::string_view UIStarrySkyCompassShop = "Activity/StarrySkyCompass/UIStarrySkyCompassShop";
// This set has the Main, Shop, Preview and NoItem of TurtlePang, but no ShopBuy and no GiftBag.
// Deriving its names by replacing the word TurtlePang would make two texts that this list doesn't
// have.
inline constexpr std::string_view UIPopupStarrySkyCompassPreview =
    "Activity/StarrySkyCompass/UIPopupStarrySkyCompassPreview";
inline constexpr std::string_view UIPopupStarrySkyCompassNoItem =
    "Activity/StarrySkyCompass/UIPopupStarrySkyCompassNoItem";
// The last part is the folder's name with UI in front. It contains DailyPack, so a search for that
// word finds this window besides UIDailyPack and UIDailyPack2 in Home.
inline constexpr std::string_view UINewDailyPackageExtraReward =
    "Activity/NewDailyPackageExtraReward/UINewDailyPackageExtraReward";
inline constexpr std::string_view UIPopupTotalRecharge = "Activity/TotalRecharge/UIPopupTotalRecharge";
inline constexpr std::string_view UIPopupSummerWatermelonOneAndOne =
    "Activity/SummerWatermelonNormalThree/UIPopupSummerWatermeOneAndOne";

}  // namespace UINameConst
