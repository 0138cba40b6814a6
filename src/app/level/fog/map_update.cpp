/*
 * Draws the explored part of a map into a texture, uncovers the marks of places that were seen,
 * and moves the maps along with the player. Awake has to run first, because it makes the path
 * texture that both the marks' visibility test and the copying of pixels read. The marks start
 * hidden and are checked against the fog when SetFogUpdate hands it over. After that the
 * controller shifts the listed maps on each update and refreshes the texture of the current one
 * only.
 */
#include "app/level/fog/map_update.h"

#include <algorithm>
#include <cstring>

#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/number.h"

namespace zarn::GamePlay::Map {

void MapUpdate::Awake() {
  constexpr float teleportHeight = 25;
  map = GetComponent<RawImage>();
  // Kept before anything moves the picture, as MapController takes the distances between maps from
  // it.
  originAnchoredPosition = rectTransform()->anchoredPosition();
  // Pixels for one unit of the world: a texture 512 wide for a map 256 wide gives 2. It has to be
  // set before AddMarks, which places the marks with it.
  pixelDensity = static_cast<float>(miniMapTexture->width()) / static_cast<float>(baseMapAttr->width);
  AddMarks(baseMapAttr->teleportWayPoints, TeleportPrefab, TeleportRoot, teleportHeight);
  AddMarks(baseMapAttr->treasureWayPoints, TreasurePrefab, TreasureRoot, 0);
  _pathTexture = MakeRef<Texture2D>(miniMapTexture->width(), miniMapTexture->height());
  _pathTexture->filterMode = FilterMode::Point;
  map->SetTexture(_pathTexture);
  map->SetNativeSize();
}

Ptr<RectTransform> MapUpdate::rectTransform() const { return GetComponent<RectTransform>(); }

void MapUpdate::AddMarks(const std::vector<WayPoint>& places, Ptr<GameObject> prefab, Ptr<Transform> root, float higher) {
  if (!prefab) return;
  for (const WayPoint& place : places) {
    const Ptr<GameObject> mark = GameObject::Instantiate(prefab, root);
    mark->SetName(place.name);
    if (const auto rect = mark->GetComponent<RectTransform>()) {
      rect->SetAnchoredPosition(WorldToMapPosition(place.position) + Vector2(0, higher));
    }
    mark->SetActive(false);
  }
}

void MapUpdate::SetFogUpdate(Ptr<FogUpdate> fog) {
  FogData = fog;
  if (!fog) return;
  for (const Ptr<Transform>& root : {TeleportRoot, TreasureRoot, CustomRoot}) ShowSeenMarks(root);
}

void MapUpdate::ShowSeenMarks(Ptr<Transform> root) const {
  for (int i = 0; root && i < root->childCount(); ++i) {
    GameObject& mark = root->GetChild(i)->gameObject();
    const auto rect = mark.GetComponent<RectTransform>();
    // Marks that are already on stay on, so this only ever uncovers.
    if (mark.activeSelf() || !rect) continue;
    const Vector2 place = rect->anchoredPosition();
    // One uncovered point is enough, either the mark's own place or the one shifted by half of its
    // rect's y.
    if (IsSeen(place) || IsSeen({place.x, place.y + rect->rect().y / 2})) mark.SetActive(true);
  }
}

bool MapUpdate::IsSeen(Vector2 pixel) const {
  const int32_t x = Floor(pixel.x), y = Floor(pixel.y), width = _pathTexture->width();
  // Without this check a negative x or y would turn into a huge or wrong index below.
  if (x < 0 || y < 0 || x >= width || y >= _pathTexture->height()) return false;
  // Pixels lie row by row: x 3 and y 2 in a width of 100 is index 203.
  const size_t index = static_cast<size_t>(x) + static_cast<size_t>(y) * static_cast<size_t>(width);
  return index < FogData->PathPixels.size() && FogData->PathPixels[index].a != 0;
}

void MapUpdate::ApplyPixelsToTexture() {
  if (!FogData) return;
  const std::span<uint8_t> shown = _pathTexture->Data();
  // Copies no more than the smaller of both buffers holds.
  std::memcpy(shown.data(), FogData->PathPixels.data(),
              std::min(shown.size(), FogData->PathPixels.size() * sizeof(Color32)));
  _pathTexture->MarkChanged();
}

void MapController::Update() {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  // A scale of zero means that nothing of the maps can be seen, so the work is spared.
  if (transform().localScale().x == 0 || !player) return;
  const auto isCurrent = [](const Ptr<MapUpdate>& map) { return map && FogUpdate::IsCurrent(*map->baseMapAttr); };
  const auto found = std::ranges::find_if(_mapUpdateList, isCurrent);
  if (found == _mapUpdateList.end()) return;
  const Ptr<MapUpdate> current = *found;
  const Vector2 place = current->WorldToMapAnchoredPostion(player->Position());
  for (const Ptr<MapUpdate>& map : _mapUpdateList) {
    // Keeps the maps at their first distance from each other. If the current one began at x 10 and
    // another at x 110, the other stays 100 to the right. For the current map both origins cancel
    // out and only the place is left.
    if (map)
      map->rectTransform()->SetAnchoredPosition(place + map->OriginAnchoredPosition() - current->OriginAnchoredPosition());
  }
  current->ApplyPixelsToTexture();
}

}  // namespace zarn::GamePlay::Map
