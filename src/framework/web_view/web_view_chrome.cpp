#include "framework/web_view/web_view_chrome.h"

#include <SDL2/SDL_misc.h>

#include "engine/core/text.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::WebView {

std::function<bool(const std::string& url)> WebViewChrome::openBrowser = [](const std::string& url) {
  return SDL_OpenURL(url.c_str()) == 0;
};

void WebViewChrome::NavigateTo(const std::string& url) {
  lastUrl = url;
  const bool isPage = StartsWithIgnoreCase(url, "https://") || StartsWithIgnoreCase(url, "http://");
  if (!isPage || !openBrowser(url)) Debug::LogTool::LogError("WebView", "can't open " + url);
}

void WebViewChrome::Refresh() {
  if (!lastUrl.empty()) NavigateTo(lastUrl);
}

void WebViewChrome::OnReceivePageMessage(const std::string&) { onLoadData(); }

}  // namespace zarn::Moxa::WebView
