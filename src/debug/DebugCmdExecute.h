#pragma once
// The developers' commands that several rows and pages of the debug panel share.

namespace DebugCmdExecute {

void QuitApp();
void ClearStorage();  // every root record; it neither saves nor quits
void SetRenderTextureAntiAliasing(int level);

}  // namespace DebugCmdExecute
