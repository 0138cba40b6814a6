/*
 * Controls one marker on the arena's map through the label and image found under its holder.
 * Either may be missing, and the methods then skip that part. Names are cached, so that switching
 * between short and precise only rewrites the label. The tinter below makes a room's image pulse.
 */
#include "app/level/minimap/pvp_minimap_marker.h"

#include <cmath>

#include "app/level/minimap/pvp_world_minimap.h"
#include "framework/asset/asset_manager.h"
#include "framework/extension/rect_ui_extension.h"
#include "host/utility/trans_query.h"

namespace zarn {

using Moxa::RectUIExtension;

PvpMinimapMarker::PvpMinimapMarker(PvpMiniMapMarkerType markerType, Ptr<Transform> holder, Ptr<PvpWorldMinimap> owner)
    : m_owner(owner),
      MarkerType(markerType),
      HolderTransform(holder),
      m_name(TransQuery::Query<Label>(holder, "name")),
      m_icon(TransQuery::Query<Image>(holder, "Img")) {
  if (m_icon) m_origImageSize = m_icon->rectTransform().sizeDelta();
}

void PvpMinimapMarker::ShowName() {
  if (m_name) m_name->SetText(showPreciseName ? preciseNameCache : nameCache);
}

void PvpMinimapMarker::SetNameVisibility(bool visible) {
  // Hides nothing: false switches the label to the precise name.
  showPreciseName = !visible;
  ShowName();
}

void PvpMinimapMarker::SetSize(Vector2 relativeSize) {
  // Scales from the remembered size, so repeated calls don't add up.
  if (m_icon) m_icon->rectTransform().SetSizeDelta(relativeSize * m_origImageSize);
}

void PvpMinimapMarker::SetIcon(Ptr<Sprite> newSprite, const std::string& colorHex) {
  if (!m_icon) return;
  if (colorHex != "#FFFFFF") SetColor(colorHex);
  m_icon->SetSprite(Ref<Sprite>(newSprite));
  m_icon->SetNativeSize();
  // The new sprite's own size becomes the base for SetSize.
  m_origImageSize = m_icon->rectTransform().sizeDelta();
}

void PvpMinimapMarker::SetIcon(const std::string& atlas, const std::string& sprite, Color color) {
  if (!m_icon) return;
  m_icon->SetSprite(Ref<Sprite>(Moxa::Asset::AssetHelper::LoadSubAsset<Sprite>(atlas, sprite, m_owner)));
  m_icon->SetNativeSize();
  m_icon->SetColor(color);
}

void PvpMinimapMarker::SetColor(const std::string& colorHex) {
  if (!m_icon) return;
  RectUIExtension::SetHTMLColor(*m_icon, colorHex);
  // CC is the alpha, 204 of 255 or 80%, so colorHex must come without one.
  if (m_name) RectUIExtension::SetHTMLColor(*m_name, colorHex + "CC");
}

void PvpMinimapMarker::SetName(const std::string& newName, const std::string& preciseName) {
  if (!m_name) return;
  nameCache = newName;
  preciseNameCache = preciseName;
  ShowName();
}

void MinimapRoomTinter::FlickerTinter(float deltaTime) {
  time += deltaTime;
  // alphaMax is the middle of the swing: 0.25 gives 0.10 to 0.40, about every 1.57 seconds.
  if (image) image->SetColor(image->color().WithAlpha(alphaMax + 0.15f * std::sin(4 * time)));
}

}  // namespace zarn
