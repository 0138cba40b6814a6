/*
 * Builds the addresses of the account and support pages and passes them to the view that
 * InitSingleton attaches to the manager's own object. Navigation calls go straight through
 * m_webViewImpl, so InitSingleton has to run before them.
 */
#include "framework/web_view/web_view_manager.h"

#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/web_view/web_view_chrome.h"

namespace zarn::Moxa::WebView {

void WebViewManager::InitSingleton() {
  const Ptr<WebViewChrome> view = gameObject().AddComponent<WebViewChrome>();
  view->Init();
  view->OnLoadData({this, [this] { OnLoadData.Raise(); }});
  m_webViewImpl = view;
}

// An empty url becomes "/".
void WebViewManager::SetAccountWebUrl(const std::string& url) { m_accountWebUrl = std::string(TrimEnd(url, "/")) + "/"; }
void WebViewManager::SetGMUrl(const std::string& url) { m_gmUrl = std::string(TrimEnd(url, "/")) + "/"; }

void WebViewManager::ShowAccount(const std::string& urlAddition) {
  OpenUrl(m_accountWebUrl + urlAddition + GameInfoToUrl());
}

std::string WebViewManager::GameInfoToUrl() {
  const auto assets = Asset::AssetManagerBase::Instance();
  // Without an asset manager the keys stay, with empty values.
  return "&platform=android&channel=" + (assets ? assets->ConstConfig.ChannelId : "") +
         "&gameversion=" + (assets ? assets->FullVersion() : "") + "&app=quorvix_mobile";
}

}  // namespace zarn::Moxa::WebView
