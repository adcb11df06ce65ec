#pragma once
// For the file that holds a family's constructor. Whoever includes this before a family compiles the schemas of all its
// rows, so a family that many sources read keeps its constructor in a .cpp.

#include "config/tables/Table.h"

template <class Row> Table<Row>::Table(TableFamily* family, std::string_view key)
    : TableData(family, key,
                {GetSchema<Row>(), sizeof(Row), [](std::size_t count) -> void* { return new Row[count]; },
                 [](void* rows) { delete[] static_cast<Row*>(rows); }}) {}
