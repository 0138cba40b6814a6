#pragma once

#include "config/xlsx_loader_center.h"

namespace zarn::Moxa::Asset {

// Tables are text assets; the fixed-point ones stand beside the others.
class XlsxLoader : public XlsxReader::IXlsxLoaderBridge {
 public:
  static void Init();  // before anybody needs a table
  TableFile GetBytes(std::string_view messageName) override;
};

}  // namespace zarn::Moxa::Asset
