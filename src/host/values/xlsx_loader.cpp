/*
 * Connects the table reader to the asset system: Init hands it a loader, which turns a message
 * name into an asset path.
 */
#include "host/values/xlsx_loader.h"

#include "framework/asset/asset_manager.h"

namespace zarn::Moxa::Asset {

void XlsxLoader::Init() { XlsxReader::XlsxLoaderCenter::Initialize(MakeOwn<XlsxLoader>()); }

XlsxLoader::TableFile XlsxLoader::GetBytes(std::string_view messageName) {
  // The word may stand anywhere in the name, and stays in the path: "FixedPointA" is read from
  // Data/XlsxFixed/FixedPointA.
  const bool isFixed = messageName.find("FixedPoint") != messageName.npos;
  auto [bytes, asset] = AssetHelper::GetBytes((isFixed ? "Data/XlsxFixed/" : "Data/Xlsx/") + std::string(messageName));
  return {std::move(bytes), Ref<Object>(asset)};
}

}  // namespace zarn::Moxa::Asset
