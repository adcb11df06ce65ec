#pragma once
// The list into which each feature enters its documents of tables, so that the packer checks them against its rows.
//   void ListWellTables(TableFamilies& families) { families.push_back(&WellConfigManager::Instance()); }

#include <vector>

class TableFamily;
using TableFamilies = std::vector<const TableFamily*>;
