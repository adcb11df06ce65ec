#pragma once

#include "framework/DebugRows.h"

// The rows that hand out cards, wild cards, packages and stars.
void AddCardDebugRows(const DebugRows::Category& page);
