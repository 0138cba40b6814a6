/*
 * Keeps the enabled renderers in order, reports when they come into or go out of sight, and
 * manages their materials. Culling calls MarkSeen, and EndFrame then finds those that were seen
 * before but not in this frame. Values set on a renderer are kept in besideMaterial and also
 * written into its own copy of the first material, once it has one.
 */
#include "engine/gfx/renderer.h"

#include <algorithm>

#include "engine/gfx/sorting_layer.h"
#include "engine/scene/game_object.h"

namespace zarn {

namespace {

std::vector<Renderer*> enabledRenderers;  // by id, which is the order of creation
int currentFrame = 0;

bool IsOlder(const Renderer* a, const Renderer* b) { return a->InstanceId() < b->InstanceId(); }

// The box around a box that was turned.
Bounds ToWorld(const Bounds& box, const Matrix4x4& matrix) {
  // Absolute values add up the farthest reach along one world axis. A box with extents 1, 1 turned
  // by 45 degrees around Z reaches 0.707 + 0.707 = 1.414 in X. The doubling below makes a full
  // size of it.
  const auto reach = [&](int row) {
    return std::abs(matrix.m[row][0]) * box.extents.x + std::abs(matrix.m[row][1]) * box.extents.y +
           std::abs(matrix.m[row][2]) * box.extents.z;
  };
  return {matrix.MultiplyPoint(box.center), Vector3(reach(0), reach(1), reach(2)) * 2};
}

}  // namespace

std::string Renderer::sortingLayerName() const { return SortingLayer::IDToName(sortingLayerID); }
void Renderer::SetSortingLayerName(std::string_view name) { sortingLayerID = SortingLayer::NameToID(name); }

Ref<Material> Renderer::sharedMaterial() const { return sharedMaterials.empty() ? nullptr : sharedMaterials.front(); }

void Renderer::SetSharedMaterial(Ref<Material> material) {
  if (sharedMaterials.empty()) sharedMaterials.emplace_back();
  sharedMaterials.front() = std::move(material);
}

List<Ref<Material>> Renderer::materials() {
  ownCopies.resize(sharedMaterials.size());
  for (size_t i = 0; i < sharedMaterials.size(); ++i) {
    // An empty slot or one that already holds its own copy is skipped, so repeated calls return
    // the same copies. A material assigned later is copied anew.
    if (!sharedMaterials[i] || sharedMaterials[i] == ownCopies[i]) continue;
    ownCopies[i] = sharedMaterials[i] = MakeRef<Material>(*sharedMaterials[i]);
    // The values kept beside move into the copy, because BesideMaterial returns null for own
    // copies.
    ownCopies[i]->TakeValues(besideMaterial);
  }
  return sharedMaterials;
}

Ref<Material> Renderer::material() {
  materials();
  return sharedMaterial();
}

bool Renderer::OwnsMaterial() const {
  return !ownCopies.empty() && !sharedMaterials.empty() && ownCopies.front() && ownCopies.front() == sharedMaterials.front();
}

// Beside it stays, for the case that the renderer gets another material.
void Renderer::SetMaterialValue(PropertyId id, PropertyValue value) {
  // The value is copied here and moved just afterwards, so this order matters.
  if (OwnsMaterial()) ownCopies.front()->Set(id, value);
  besideMaterial.Set(id, std::move(value));
}

void Renderer::RemoveMaterialValue(PropertyId id) {
  // Without a value set through the renderer, the copy keeps what it took from its original.
  if (OwnsMaterial() && besideMaterial.FindOwn(id) != nullptr) ownCopies.front()->Remove(id);
  besideMaterial.Remove(id);
}

const PropertySheet& Renderer::MaterialValues(PropertyId id) const {
  const bool isBeside = !OwnsMaterial() && besideMaterial.FindOwn(id) != nullptr;
  return isBeside || sharedMaterials.empty() || !sharedMaterials.front() ? besideMaterial : *sharedMaterials.front();
}

const PropertySheet* Renderer::BesideMaterial(const Material& material) const {
  for (const Ref<Material>& own : ownCopies)
    if (own.Get() == &material) return nullptr;
  return &besideMaterial;
}

Bounds Renderer::bounds() const { return ToWorld(LocalBounds(), transform().localToWorldMatrix()); }

void Renderer::OnEnable() {
  enabledRenderers.insert(std::upper_bound(enabledRenderers.begin(), enabledRenderers.end(), this, &IsOlder), this);
}

void Renderer::OnDisable() {
  // The search may end at a neighbour when this renderer isn't in the list, hence the comparison
  // before erasing.
  auto place = std::lower_bound(enabledRenderers.begin(), enabledRenderers.end(), this, &IsOlder);
  if (place != enabledRenderers.end() && *place == this) enabledRenderers.erase(place);
  // The flag is cleared before the notice, so a nested call doesn't report it twice.
  if (std::exchange(isSeen, false)) Notify(&Component::OnBecameInvisible);
}

bool Renderer::IsOnLayer(int objectLayers) const {
  // The layer is cut to 0 to 31 to keep the shift valid. Layer 3 with mask 8 gives 8 >> 3 & 1 = 1.
  return (static_cast<uint32_t>(objectLayers) >> (gameObject().layer & 31) & 1) != 0;
}

// Returns a copy, so callers can run game code that enables or disables renderers while they loop
// over it.
std::vector<Ptr<Renderer>> Renderer::Enabled() { return {enabledRenderers.begin(), enabledRenderers.end()}; }

void Renderer::MarkSeen() {
  seenInFrame = currentFrame;
  if (!std::exchange(isSeen, true)) Notify(&Component::OnBecameVisible);
}

void Renderer::EndFrame() {
  // Collected first and notified later, because a handler may change enabledRenderers during the
  // loop.
  std::vector<Ptr<Renderer>> gone;
  for (Renderer* renderer : enabledRenderers) {
    if (renderer->isSeen && renderer->seenInFrame != currentFrame) gone.push_back(renderer);
  }
  // Raised before the notices, so what a handler marks as seen counts for the new frame.
  ++currentFrame;
  for (const Ptr<Renderer>& renderer : gone) {
    // An earlier handler may have destroyed this renderer, or disabled it, which already sent the
    // notice.
    if (!renderer || !std::exchange(renderer->isSeen, false)) continue;
    renderer->Notify(&Component::OnBecameInvisible);
  }
}

Ref<Mesh> MeshFilter::mesh() {
  // Copies the shared mesh on first access, so that changes don't reach others who use it; later
  // calls return the same copy.
  if (sharedMesh && sharedMesh != ownCopy) ownCopy = sharedMesh = MakeRef<Mesh>(*sharedMesh);
  return sharedMesh;
}

const Mesh* MeshRenderer::FindMesh() const {
  // The filter found is remembered, and looked up again once it is gone.
  if (!filter) filter = GetComponent<MeshFilter>();
  return filter ? filter->sharedMesh.Get() : nullptr;
}

Renderer::Shape MeshRenderer::Describe() const { return {FindMesh(), transform().localToWorldMatrix()}; }

Bounds MeshRenderer::LocalBounds() const {
  const Mesh* mesh = FindMesh();
  return mesh != nullptr ? mesh->bounds() : Bounds();
}

}  // namespace zarn
