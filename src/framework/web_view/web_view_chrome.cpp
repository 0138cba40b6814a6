/*
 * Opens web pages in the system's browser through openBrowser and keeps the last address so that
 * Refresh can open it again. Failures are logged with a shortened address.
 */
#include "framework/web_view/web_view_chrome.h"

#include <SDL2/SDL_misc.h>

#include "engine/core/text.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::WebView {

std::function<bool(const std::string& url)> WebViewChrome::openBrowser = [](const std::string& url) {
  // SDL_OpenURL gives 0 on success.
  return SDL_OpenURL(url.c_str()) == 0;
};

namespace {

// Without what may be secret: who is meant, and everything behind the path.
std::string ShownAddress(const std::string& url) {
  const std::string address = url.substr(0, url.find_first_of("?#"));
  const size_t start = address.find("://"), user = address.rfind('@');
  // An "@" ends a user part only when it stands behind "://".
  if (start == std::string::npos || user == std::string::npos || user < start) return address;
  return address.substr(0, start + 3) + address.substr(user + 1);
}

}  // namespace

void WebViewChrome::NavigateTo(const std::string& url) {
  // Kept even if opening fails, so that Refresh tries it again.
  lastUrl = url;
  const bool isPage = StartsWithIgnoreCase(url, "https://") || StartsWithIgnoreCase(url, "http://");
  if (!isPage || !openBrowser(url)) Debug::LogTool::LogError("WebView", "can't open " + ShownAddress(url));
}

void WebViewChrome::Refresh() {
  if (!lastUrl.empty()) NavigateTo(lastUrl);
}

// The text is dropped; the callback learns only that a message came.
void WebViewChrome::OnReceivePageMessage(const std::string&) { onLoadData(); }

}  // namespace zarn::Moxa::WebView
