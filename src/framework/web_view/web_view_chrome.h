#pragma once

#include <functional>
#include <string>

#include "framework/web_view/web_view_manager.h"

namespace zarn::Moxa::WebView {

// Hands pages over to the browser of the system. That one has a window and a history of its own, so that
// there is nothing to go back to from here, and its pages send no messages.
class WebViewChrome : public Core::DelegatedBehaviour, public IWebViewImpl {
 public:
  // False when that fails. Only addresses of web pages come here.
  HIDDEN static std::function<bool(const std::string& url)> openBrowser;

  void Init() override {}
  void NavigateTo(const std::string& url) override;
  void Refresh() override;
  void GoBack() override {}
  void GoForward() override {}
  void Close() override { lastUrl.clear(); }
  bool CanGoBack() const override { return false; }
  bool CanGoForward() const override { return false; }
  void OnLoadData(Delegate<void()> callback) override { onLoadData = std::move(callback); }
  void OnReceivePageMessage(const std::string& message);

 private:
  Delegate<void()> onLoadData;
  std::string lastUrl;
};

}  // namespace zarn::Moxa::WebView
