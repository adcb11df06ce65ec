/*
 * Runs tasks on a component of its own, which Init puts on a new node and Release destroys with
 * it. Without that host, a start gives an empty handle.
 */
#include "framework/time/CoroutineManager.h"

#include "framework/scene/GameObjectFactory.h"

void CoroutineManager::Init() {
  auto node = GameObjectFactory::Create(true);
  node->SetName(std::string(TypeName<CoroutineManager>()));
  host_ = node->Add<MBCoroutine>();
}

void CoroutineManager::Release() {
  if (host_) GameObjectFactory::Destroy(host_->GetNode());
}

TaskHandle CoroutineManager::StartCoroutine(Task<> task) { return host_ ? host_->Run(std::move(task)) : TaskHandle(); }

void CoroutineManager::StopAllCoroutines() {
  if (host_) host_->StopTasks();
}
