#pragma once
// FitToList makes the panel around a list as low as what the list shows. What is higher than `most` scrolls, and an
// empty list keeps that height for what stands in its place.
//   sections.Show(page.sections);
//   FitToList(*list, 760);

namespace engine {
class ScrollArea;
}

void FitToList(const engine::ScrollArea& list, float most);
