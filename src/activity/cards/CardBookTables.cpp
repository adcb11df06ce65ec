/*
 * Binds each table member to the key under which its rows stand in the config JSON, so the names
 * here must match those keys. The album's tables share one config, and the event run's table has
 * its own.
 */
#include "activity/cards/CardBookTables.h"

#include "config/tables/TableLoading.h"

CardBookConfigManager::CardBookConfigManager()
    : TableTrimSingleton("Configs/CardBook/cardbook"),
      CardTheme(this, "cardcollectiontheme"),
      CardBook(this, "cardcollectioncardbook"),
      CardItem(this, "cardcollectioncarditem"),
      CardPackage(this, "cardcollectioncardpackage"),
      CardPackageItem(this, "cardcollectioncardpackageitem"),
      CardWildCard(this, "cardcollectionwildcard"),
      CardPackageResourceExchange(this, "cardcollectioncardpackageexchange") {}

CardBookActivityConfigManager::CardBookActivityConfigManager()
    : TableTrimSingleton("Configs/CardBookActivity/cardbookactivity"),
      CardCollectionThemeConfigList(this, "cardcollectionthemeconfig") {}
