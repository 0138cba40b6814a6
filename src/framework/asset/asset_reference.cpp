/*
 * Lets go of the asset that copies of a reference share, and turns an authored path into its GUID.
 */
#include "framework/asset/asset_reference.h"

namespace zarn::Moxa::Asset {

void GUIDReference::ReleaseRef() {
  if (held->asset) AssetHelper::ReleaseAsset(held->asset, held);
  // Cleared for all copies at once, so the next Load fetches the asset again.
  held->asset = nullptr;
}

void GUIDReference::ReadJson(const Json& path) {
  const Asset::Guid guid = path.IsNull() ? Asset::Guid() : Asset::Guid::OfPath(path.ToText());
  _guid0 = guid.high;
  _guid1 = guid.low;
}

}  // namespace zarn::Moxa::Asset
