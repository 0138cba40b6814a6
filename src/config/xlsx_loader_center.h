#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/xlsx_loader.h"

namespace zarn::XlsxReader {

// Where the tables' bytes come from.
class IXlsxLoaderBridge : public Object {
 public:
  struct TableFile {
    std::optional<std::string> bytes;  // none when the table can't be had
    Ref<Object> asset;                 // what supplied them, if anything did
  };
  virtual TableFile GetBytes(std::string_view messageName) = 0;
};

// Loads tables on their first use and keeps them. The getters of the registries ask here.
class XlsxLoaderCenter {
 public:
  static void Initialize(Own<IXlsxLoaderBridge> xlsxLoaderBridge);
  static bool initialized() { return static_cast<bool>(s_XlsxLoaderBridge); }

  // A table that can't be loaded is empty, and each further call tries again.
  template <class T> static T& GetXlsx() {
    if (T* loader = s_XlsxCache<T>.get()) [[likely]]
      return *loader;
    return CreateLoader<T>();
  }

  // From now on each is read anew. Rows that somebody still has stay as they are.
  static void ForgetTables();

 private:
  template <class T> static T& CreateLoader() {
    auto loader = std::make_unique<T>();
    if (!Reload(*loader)) {
      static T empty;
      return empty;
    }
    forgetters.push_back([] { Forget(std::move(s_XlsxCache<T>)); });
    return *(s_XlsxCache<T> = std::move(loader));
  }
  static bool Reload(XlsxLoaderBase& loader);
  static void Forget(std::unique_ptr<XlsxLoaderBase> loader);

  inline static Own<IXlsxLoaderBridge> s_XlsxLoaderBridge;
  // The loaded tables: one entry for each type of loader.
  template <class T> inline static std::unique_ptr<T> s_XlsxCache;
  inline static std::vector<void (*)()> forgetters;
};

}  // namespace zarn::XlsxReader
