/*
 * Collects what renderers have to draw, sorts it and hands it to the Device in as few calls as it
 * can. Add filters a renderer and makes one Item per usable material slot; UseOf works out once
 * per material which passes and keywords apply. Draw must come after the last Add: it sorts the
 * items and joins neighbours that fit together into one mesh. Merging only ever takes neighbours,
 * so it keeps the sorted order.
 */
#include "engine/gfx/draw_list.h"

#include <algorithm>
#include <tuple>

#include "engine/core/text.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/scene/game_object.h"

namespace zarn {

namespace {

const PropertyId mainTexture = PropertyToID("_MainTex");

// Larger meshes are cheaper to draw alone than to copy.
constexpr int mostVerticesToMerge = 400;
constexpr size_t mostMergedVertices = 1 << 16;

// Cut to 32 bits, so that two numbers fit into one 64-bit key and a negative id can't spill into
// the upper half.
uint64_t Number(const NamedObject* object) { return object != nullptr ? static_cast<uint32_t>(object->InstanceId()) : 0; }

// Whichever it is, objects with the same one should follow each other.
const Texture* TextureOf(const Renderer& renderer) {
  const PropertyValue* value = renderer.Properties().FindOwn(mainTexture);
  if (value == nullptr) value = renderer.MaterialValues(mainTexture).FindOwn(mainTexture);
  const auto* texture = value != nullptr ? std::get_if<Ref<Texture>>(value) : nullptr;
  return texture != nullptr ? texture->Get() : nullptr;
}

bool HaveSameValues(const PropertySheet* a, const PropertySheet* b) {
  return a == b || (a != nullptr && b != nullptr && a->HasSameValues(*b));
}

}  // namespace

// Bit i belongs to the shader's keyword i, and 64 fit. With the first and third enabled the result
// is 5. The material needs a shader, which UseOf tests before calling.
uint64_t KeywordsOf(const Material& material) {
  uint64_t enabled = 0;
  const List<std::string>& keywords = material.shader->Keywords();
  for (size_t i = 0; i < keywords.size(); ++i) {
    if (material.IsKeywordEnabled(keywords[i]) || Shader::IsKeywordEnabled(keywords[i])) enabled |= uint64_t{1} << i;
  }
  return enabled;
}

// The first key that differs decides, so state groups objects only where layer, queue, priority,
// distance, group and hierarchy are equal. std::sort isn't stable; created and submesh settle what
// is still even between renderers.
bool DrawList::Item::operator<(const Item& o) const {
  return std::tie(layer, queue, priority, distance, group, hierarchy, state, created, submesh) <
         std::tie(o.layer, o.queue, o.priority, o.distance, o.group, o.hierarchy, o.state, o.created, o.submesh);
}

DrawList::DrawList(Device& device, const DrawSettings& settings, const FilterSettings& filter)
    : device(device), settings(settings), filter(filter) {
  if (!settings.camera) return;
  const Camera& camera = *settings.camera;
  view = camera.worldToCameraMatrix();
  using Mode = TransparencySortMode;
  // It matters off the middle of the view: an object at (6, 0, 8) is 10 away in a straight line
  // but only 8 deep, so one at (0, 0, 9) changes places with it.
  isSortedStraight = camera.transparencySortMode == Mode::Perspective ||
                     (camera.transparencySortMode == Mode::Default && !camera.orthographic);
  ignoresDistance = camera.opaqueSortMode == OpaqueSortMode::NoDistanceSort;
}

// Later changes to a material's queue, keywords or passes go unnoticed by this list once it has an
// entry. Items keep pointers to the entries, so the map must not move them as it grows.
const DrawList::MaterialUse& DrawList::UseOf(const Ref<Material>& material) {
  auto [place, isNew] = uses.try_emplace(material.Get());
  MaterialUse& use = place->second;
  if (!isNew) return use;
  use.material = material;
  use.queue = material->renderQueue();
  // Leaves passes empty, which makes Add skip the material.
  if (!material->shader || use.queue < filter.queueMin || use.queue > filter.queueMax) return use;
  use.keywords = KeywordsOf(*material);
  const List<Shader::Pass>& passes = material->shader->Passes();
  // Passes follow the order of the wanted tags first, and their order in the shader second.
  for (const std::string& tag : settings.tags) {
    if (!material->GetShaderPassEnabled(tag)) continue;
    for (size_t pass = 0; pass < passes.size(); ++pass) {
      if (EqualsIgnoreCase(passes[pass].tag, tag)) use.passes.push_back(static_cast<int>(pass));
    }
  }
  return use;
}

float DrawList::DistanceOf(const Renderer& renderer) const {
  const Vector3 seen = view.MultiplyPoint(renderer.SortPoint());
  // Negative, so that the farthest sorts first: depth 10 gives -10 and comes before -3.
  if (settings.sortFlags & SortBackToFront) return isSortedStraight ? -seen.Magnitude() : -seen.z;
  // Steps of 4 units: depths 5 and 7 both give 1, which leaves the order to the later keys and
  // lets equal states meet.
  if (settings.sortFlags & SortFrontToBack && !ignoresDistance) return std::floor(seen.z / 4);
  return 0;
}

void DrawList::Add(Renderer& renderer) {
  const uint32_t flags = settings.sortFlags;
  const int layer = SortingLayer::GetLayerValueFromID(renderer.sortingLayerID);
  if (layer < filter.layerMin || layer > filter.layerMax) return;
  if ((renderer.renderingLayerMask & filter.rendererMask) == 0) return;
  if (!renderer.IsOnLayer(filter.objectLayers)) return;

  Item item;
  for (size_t slot = 0; slot < renderer.sharedMaterials.size(); ++slot) {
    const Ref<Material>& material = renderer.sharedMaterials[slot];
    if (!material) continue;
    const MaterialUse& use = UseOf(material);
    if (use.passes.empty()) continue;
    // Filled in at the first material that draws something, so a renderer without one is never
    // described. Later slots reuse these values and change only what depends on the material or
    // submesh.
    if (item.renderer == nullptr) {
      item.renderer = &renderer;
      item.shape = renderer.Describe();
      if (item.shape.mesh == nullptr || item.shape.mesh->subMeshCount() == 0) return;
      // The layer takes the upper half. Flipping the top bit makes signed orders compare correctly
      // as unsigned: -1 becomes 0x7fffffff, just below 0 at 0x80000000.
      if (flags & SortByLayer)
        item.layer = int64_t{layer} << 32 | (static_cast<uint32_t>(renderer.sortingOrder) ^ 0x80000000u);
      if (flags & SortByPriority) item.priority = renderer.rendererPriority;
      item.distance = DistanceOf(renderer);
      item.group = renderer.sortingGroup;
      item.hierarchy = renderer.hierarchyOrder;
      item.created = renderer.InstanceId();
    }
    item.use = &use;
    // Materials beyond the last submesh draw that one again.
    item.submesh = std::min(static_cast<int>(slot), item.shape.mesh->subMeshCount() - 1);
    if (item.shape.mesh->Triangles(item.submesh).empty()) continue;
    if (flags & SortByQueue) item.queue = use.queue;
    if (flags & SortByState) {
      // The material is in the upper half, so its objects come together first and are then grouped
      // by texture.
      item.state = Number(material.Get()) << 32 | Number(TextureOf(renderer));
    }
    items.push_back(item);
  }
}

// DrawMerged issues a single pass and copies all vertices of the mesh, even those its submesh
// doesn't use; hence the one pass and the limit on the whole mesh.
bool DrawList::CanMerge(const Item& item) const {
  return item.use->passes.size() == 1 && item.use->material->shader->IsMerged() &&
         item.shape.mesh->vertexCount() <= mostVerticesToMerge;
}

// The merged call takes its values from the first item alone, so the others must match it in
// material, own values and those beside the material.
bool DrawList::FitsTo(const Item& item, const Item& first) const {
  return item.use == first.use && CanMerge(item) &&
         item.renderer->Properties().HasSameValues(first.renderer->Properties()) &&
         HaveSameValues(item.renderer->BesideMaterial(*item.use->material),
                        first.renderer->BesideMaterial(*item.use->material));
}

void DrawList::Draw(Mesh& stream) {
  std::sort(items.begin(), items.end());
  for (size_t begin = 0; begin < items.size();) {
    size_t end = begin + 1;
    if (CanMerge(items[begin])) {
      auto vertices = static_cast<size_t>(items[begin].shape.mesh->vertexCount());
      // The limit is tested before adding, so a batch may end up to 399 vertices above it.
      for (; end < items.size() && vertices < mostMergedVertices && FitsTo(items[end], items[begin]); ++end) {
        vertices += static_cast<size_t>(items[end].shape.mesh->vertexCount());
      }
    }
    // A lone item is drawn from its own mesh, without copying.
    if (end == begin + 1) DrawOne(items[begin]);
    else DrawMerged({&items[begin], end - begin}, stream);
    begin = end;
  }
}

void DrawList::DrawOne(const Item& item) {
  const std::string_view name = item.renderer->name();
  // The list of names points to a local variable and is valid only during these calls.
  DrawCall call{.mesh = item.shape.mesh,
                .submesh = item.submesh,
                .matrix = item.shape.matrix,
                .tint = item.shape.tint,
                .shader = item.use->material->shader.Get(),
                .keywords = item.use->keywords,
                .own = &item.renderer->Properties(),
                .beside = item.renderer->BesideMaterial(*item.use->material),
                .material = item.use->material.Get(),
                .names = {&name, 1}};
  for (int pass : item.use->passes) {
    call.pass = pass;
    device.Draw(call);
  }
}

// Vertices are moved into the world and tinted here, so the call leaves matrix and tint at their
// defaults. The stream is refilled for each batch, so the device must have taken its contents when
// Draw returns.
void DrawList::DrawMerged(std::span<const Item> merged, Mesh& stream) {
  stream.Clear();
  std::vector<Vertex>& vertices = stream.Vertices();
  std::vector<uint32_t>& triangles = stream.Triangles();
  std::pmr::vector<std::string_view> names{&DrawingMemory()};
  for (const Item& item : merged) {
    const auto first = static_cast<uint32_t>(vertices.size());
    const bool isTinted = !(item.shape.tint == Color::White());
    for (Vertex vertex : item.shape.mesh->Vertices()) {
      vertex.position = item.shape.matrix.MultiplyPoint(vertex.position);
      vertex.normal = item.shape.matrix.MultiplyVector(vertex.normal);
      if (isTinted) vertex.color = Color(vertex.color) * item.shape.tint;
      vertices.push_back(vertex);
    }
    // Corners count from the start of their own mesh: after 4 earlier vertices, corner 2 becomes
    // 6.
    for (uint32_t corner : item.shape.mesh->Triangles(item.submesh)) triangles.push_back(first + corner);
    names.push_back(item.renderer->name());
  }
  // The vectors were filled directly, so the mesh has to be told before it is drawn.
  stream.MarkChanged();
  const Item& first = merged.front();
  device.Draw({.mesh = &stream,
               .shader = first.use->material->shader.Get(),
               .pass = first.use->passes.front(),
               .keywords = first.use->keywords,
               .own = &first.renderer->Properties(),
               .beside = first.renderer->BesideMaterial(*first.use->material),
               .material = first.use->material.Get(),
               .names = names});
}

}  // namespace zarn
