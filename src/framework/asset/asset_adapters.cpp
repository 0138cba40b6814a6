/*
 * Loads a picture when the component starts and releases it when it is destroyed, with the element
 * as the retainer in both calls. Bind does nothing for an element that has a picture already or an
 * adapter without a path.
 */
#include "framework/asset/asset_adapters.h"

#include "engine/ui/graphics/image.h"
#include "framework/asset/asset_manager.h"

namespace zarn::Moxa::AssetImporters {

using Asset::AssetHelper;

void AssetAdapterBase::Start() {
  // m_ignore must stay the same from here to OnDestroy, or loads and releases no longer match.
  if (!m_ignore) Bind();
}
void AssetAdapterBase::OnDestroy() {
  if (!m_ignore) Unbind();
}

void AssetImageAdapter::Bind() {
  const Ptr<Image> image = GetComponent<Image>();
  if (!image || image->sprite() || m_refPath.empty()) return;
  const Ptr<Sprite> sprite = AssetName.empty() ? AssetHelper::LoadAsset<Sprite>(m_refPath, image)
                                               : AssetHelper::LoadSubAsset<Sprite>(m_refPath, AssetName, image);
  image->SetSprite(Ref<Sprite>(sprite));
  if (m_autoResize) image->SetNativeSize();
}
void AssetImageAdapter::Unbind() {
  const Ptr<Image> image = GetComponent<Image>();
  if (image && image->sprite()) AssetHelper::ReleaseAsset(image->sprite(), image);
}

void AssetRawImageAdapter::Sanitize() {
  // Bind doesn't replace a texture that is set, so one saved in the template would keep the path
  // from being loaded.
  if (const Ptr<RawImage> image = GetComponent<RawImage>()) image->SetTexture(nullptr);
}
void AssetRawImageAdapter::Bind() {
  const Ptr<RawImage> image = GetComponent<RawImage>();
  if (!image || image->texture() || m_refPath.empty()) return;
  image->SetTexture(Ref<Texture>(AssetHelper::LoadAsset<Texture2D>(m_refPath, image)));
  if (m_autoResize) image->SetNativeSize();
}
void AssetRawImageAdapter::Unbind() {
  const Ptr<RawImage> image = GetComponent<RawImage>();
  if (image && image->texture()) AssetHelper::ReleaseAsset(image->texture(), image);
}

}  // namespace zarn::Moxa::AssetImporters
