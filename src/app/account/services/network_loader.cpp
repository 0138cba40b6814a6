/*
 * Runs a subclass's LoadAsync in the background, and turns a failure into a log line and a dialog.
 * EnsureLoadAsync starts LoadOrAsk, which awaits TryLoad; the dialog calls EnsureLoadAsync again,
 * so this goes round until a try succeeds, the object is gone or there is no UIManager to ask
 * through.
 */
#include "app/account/services/network_loader.h"

#include "app/ui/window/ui_manager.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"

namespace zarn {

using Localization::LocalizationManager;
using Moxa::Debug::LogTool;
using Moxa::UI::UIManager;

// Those who await GetResultAsync get a DisposedError here, as they would otherwise wait forever. A
// result that is already there stays.
void NetworkLoader::OnDestroy() {
  DelegatedBehaviour::OnDestroy();
  if (cancellationTokenSource) cancellationTokenSource->Cancel();
  if (!serviceLoadTcs.IsCompleted()) serviceLoadTcs.SetError(std::make_exception_ptr(DisposedError(name)));
}

// One source serves all tries, so OnDestroy stops whichever is running. A cancelled try gives
// false too, but isn't logged as an error.
Task<bool> NetworkLoader::TryLoad() {
  if (!cancellationTokenSource) cancellationTokenSource.emplace();
  const CancellationToken token = cancellationTokenSource->Token();
  try {
    co_await LoadAsync(token);
    co_return true;
  } catch (...) {
    const bool isCancelled = token.IsCancelled() || IsCancellation(std::current_exception());
    if (!isCancelled) {
      LogTool::LogError("Communication",
                        Format("Failed to load {0} with exception:\n {1}", content, DescribeCurrentError()));
    }
  }
  co_return false;
}

void NetworkLoader::EnsureLoadAsync() { LoadOrAsk().Forget(); }

Task<> NetworkLoader::LoadOrAsk() {
  const Ref<NetworkLoader> self(this);
  if (co_await TryLoad() || !self) co_return;
  const auto windows = UIManager::Instance();
  const auto texts = LocalizationManager::Instance();
  if (!windows) co_return;
  const std::string key = "CheckNetworkSettingsAndRetry";
  windows->ShowDialogOk(texts ? texts->GetString(key) : key, {self.Get(), &NetworkLoader::EnsureLoadAsync});
}

}  // namespace zarn
