#pragma once
// Reads the documents of tables as the game will, and tells what it would refuse or overlook.

#include "Content.h"

void CheckTables(const Content& content);
