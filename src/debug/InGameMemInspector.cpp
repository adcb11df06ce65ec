/*
 * Lays out the inspector's options, the save, the debug switches, the antialiasing and the scene's
 * roots through one Inspector, each time Compose is called. The inspector writes values in place,
 * so the work that must follow a write to the save or the antialiasing is queued with Later and
 * runs after the frame's widgets. SetOn creates or destroys the node that carries the page.
 */
#include "debug/InGameMemInspector.h"

#include "app/DebugSwitches.h"
#include "debug/DebugCmdExecute.h"
#include "debug/ImGuiSheet.h"
#include "debug/Widgets.h"
#include "engine/draw/Renderer.h"
#include "framework/events/EventDispatcher.h"
#include "framework/scene/GameObjectFactory.h"
#include "sdk/save/StorageManager.h"

namespace {

template <class T> DataInspector::Slot SlotOf(T& value) { return {&value, GetSchema<T>()}; }

// A write through the schema counts as no change by itself.
void TellChangeOfSave() {
  storageChanges.Count(SaveNow);
  EventDispatcher::Instance().DispatchEvent(EventEnum::UserDataUpdate);
}

}  // namespace

void InGameMemInspector::SetOn(bool isOn) {
  if (isOn == On()) return;
  if (!isOn) return instance_->GetNode()->Destroy();
  const auto node = GameObjectFactory::Create(/*keepAcrossScenes=*/true);
  node->SetName("Framework.InGameMemInspector");
  instance_ = node->Add<InGameMemInspector>();
}

void InGameMemInspector::Compose() {
  inspector_.Inspect("Inspector Options", "options", SlotOf(inspector_.options));
  ComposeSave();
  inspector_.Inspect("DebugSwitches", "DebugSwitches", SlotOf(DebugSwitches::Instance()));
  // The widget edits this copy, taken anew on each call; an edit reaches the renderer through the
  // queued command.
  int antiAliasing = Renderer::antiAliasing;
  if (inspector_.Inspect("antiAliasing", "antiAliasing", SlotOf(antiAliasing)))
    ImGuiSheet::Composing().Later([antiAliasing] { DebugCmdExecute::SetRenderTextureAntiAliasing(antiAliasing); });
  // Paths use the root's id, so roots of the same name fold separately.
  for (auto* root : Engine::Roots())
    if (inspector_.Inspect(Format("scene.{0}", {root->Id()}), *root)) Engine::LayoutChanged();
}

void InGameMemInspector::ComposeSave() {
  Widgets::Label("Input Type");
  Widgets::Column(static_cast<float>(inspector_.options.labelWidth));
  Widgets::TextField("Input Type", inputType_);
  for (auto& record : StorageManager::Instance().Records()) {
    const std::string name(record.schema.name);
    // The match is case-sensitive, and an empty entry matches every name.
    if (name.find(inputType_) == std::string::npos) continue;
    if (inspector_.Inspect(name, name, {record.value, record.schema})) ImGuiSheet::Composing().Later(&TellChangeOfSave);
  }
}
