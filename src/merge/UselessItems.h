#pragma once
// A broom has nothing left to do once the last hedge and web have gone from the main board. Boxes then give what stands
// in its row as the recovery item, and the shop no longer sells it.
//   if (IsUseless(product)) product = rows.GetItemConfig(product)->Recovery_item;

bool IsUseless(int item);
