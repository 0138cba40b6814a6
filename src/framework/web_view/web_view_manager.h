#pragma once

#include <string>

#include "engine/core/event.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::WebView {

// What shows web pages.
class IWebViewImpl {
 public:
  virtual ~IWebViewImpl() = default;
  virtual void Init() = 0;
  virtual void NavigateTo(const std::string& url) = 0;
  virtual void Refresh() = 0;
  virtual void GoBack() = 0;
  virtual void GoForward() = 0;
  virtual void Close() = 0;
  virtual bool CanGoBack() const = 0;
  virtual bool CanGoForward() const = 0;
  virtual void OnLoadData(Delegate<void()> callback) = 0;  // when a page sends a message
};

// The pages of accounts and of the support.
class WebViewManager : public Core::SingletonBehaviour<WebViewManager> {
 public:
  Event<> OnLoadData;

  // Both end with exactly one slash.
  PROPERTY const std::string& AccountWebUrl() const { return m_accountWebUrl; }
  void SetAccountWebUrl(const std::string& url);
  PROPERTY const std::string& GMUrl() const { return m_gmUrl; }
  void SetGMUrl(const std::string& url);

  void OpenUrl(const std::string& url) { m_webViewImpl->NavigateTo(url); }
  void ShowAccount(const std::string& urlAddition);  // with a "?", behind which stands which game this is
  void ShowGM(const std::string& urlAddition) { OpenUrl(m_gmUrl + urlAddition); }
  static std::string GameInfoToUrl();

  void Refresh() { m_webViewImpl->Refresh(); }
  void GoBack() { m_webViewImpl->GoBack(); }
  void GoForward() { m_webViewImpl->GoForward(); }
  void Close() { m_webViewImpl->Close(); }
  bool CanGoBack() const { return m_webViewImpl->CanGoBack(); }
  bool CanGoForward() const { return m_webViewImpl->CanGoForward(); }

 protected:
  void InitSingleton() override;

 private:
  std::string m_accountWebUrl, m_gmUrl;
  Ptr<IWebViewImpl> m_webViewImpl;
};

}  // namespace zarn::Moxa::WebView
