/*
 * Hides the store's hint when the singleton starts, and opens the help page if there is a web view
 * manager.
 */
#include "app/account/stores/desktop_stores.h"

#include "framework/web_view/web_view_manager.h"

namespace zarn {

void SteamManager::InitSingleton() {
  if (HintCanvas) HintCanvas->SetActive(false);
}

void SteamManager::GetHelp() const {
  if (const auto pages = Moxa::WebView::WebViewManager::Instance()) pages->OpenUrl(helpAddress);
}

}  // namespace zarn
