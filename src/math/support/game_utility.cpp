#include "math/support/game_utility.h"

#include <openssl/evp.h>

#include <array>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/gfx/renderer.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

std::array<uint8_t, 16> Digest(std::span<const uint8_t> bytes) {
  std::array<uint8_t, 16> digest{};
  if (EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr) != 1) {
    throw Error("MD5 is not available");
  }
  return digest;
}

template <class T, class F> void ForEachBelow(const Ptr<GameObject>& object, F&& visit) {
  if (!object) return;
  for (const Ptr<T>& component : object->GetComponentsInChildren<T>(true)) visit(*component);
}

}  // namespace

void GameUtility::InitRandom() {
  const auto seed = static_cast<int32_t>(ToTicks(MachineClock::now()));
  if (seedBattle) seedBattle(seed != 0 ? seed : 1);  // with 0 every draw would be 0
}

Ptr<GameObject> GameUtility::GetSpecialTarget(SpecialTargetType sType, const std::string& name, bool warning) {
  if (sType == SpecialTargetType::None || IsSpecialTargetMoreThanOne(sType) || !findSpecialTargets) return nullptr;
  if (warning && PvpDefine::IsOnlineMode()) {
    Log(LogLevel::Warning, "Online", Format("联机模式哪些逻辑会进入到这里? {0} {1}", sType, name));
  }
  const std::vector<Ptr<GameObject>> found = findSpecialTargets(sType, name);
  return found.empty() ? nullptr : found.front();
}

std::vector<Ptr<GameObject>> GameUtility::GetSpecialTargets(SpecialTargetType sType, const std::string& name) {
  if (!IsSpecialTargetMoreThanOne(sType) || !findSpecialTargets) return {};
  return findSpecialTargets(sType, name);
}

void GameUtility::SetSortingLayer(Ptr<GameObject> object, int32_t sortingLayerID, int32_t orderInLayer) {
  ForEachBelow<Renderer>(object, [&](Renderer& renderer) {
    renderer.sortingLayerID = sortingLayerID;
    renderer.sortingOrder = orderInLayer;
  });
}

void GameUtility::SetSortingLayer(Ptr<GameObject> object, const std::string& sortingLayerName, int32_t orderInLayer) {
  LayerHelper::ESortingLayer layer;
  LayerHelper::Layers::TryParseSortingLayer(sortingLayerName, layer);
  SetSortingLayer(object, layer, orderInLayer);
}

void GameUtility::SetRenderVisible(Ptr<GameObject> object, bool visible) {
  ForEachBelow<Renderer>(object, [&](Renderer& renderer) { renderer.SetEnabled(visible); });
}

void GameUtility::SetObjectLayer(Ptr<GameObject> object, LayerHelper::ObjectLayer layer, bool onlyRenderers) {
  const auto put = [&](Component& component) { component.gameObject().layer = static_cast<int>(layer); };
  if (onlyRenderers) ForEachBelow<Renderer>(object, put);
  else ForEachBelow<Transform>(object, put);
}

void GameUtility::InitLocalPosition(Ptr<Transform> trans, Ptr<Transform> parent) {
  if (!trans) return;
  trans->SetParent(parent);
  trans->SetLocalPosition({});
  trans->SetLocalRotation({});
  trans->SetLocalScale({1, 1, 1});
}

std::string GameUtility::GetMD5(const Bytes& data) {
  std::vector<std::string> pairs;
  for (const uint8_t byte : Digest(data)) pairs.push_back(Format("{0:X2}", byte));
  return Join(pairs, "-");
}

std::string GameUtility::GetMD5(const std::string& text) { return ToHex(Digest(AsBytes(text))); }

}  // namespace zarn
