#pragma once
// The documents of tables, and the files in which features add rows to them.

#include "Content.h"

// Reads them as the game will, and tells what it would refuse or overlook.
void CheckTables(const Content& content);
// Appends the rows of each "Document.Feature.json" to the tables of "Document.json", by the order of the files' names.
void JoinTables(Content& content);
