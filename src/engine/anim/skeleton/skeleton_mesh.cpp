/*
 * Turns a posed skeleton into vertices and triangles. SplitSkeleton cuts the draw order into
 * ranges of slots, and FillSkeletonMesh walks these ranges and lets a Filler add each slot's
 * attachment to the submesh with the range's index. The vertices of all slots share one array, so
 * triangles are offset by the number of vertices that stood there before.
 */
#include "engine/anim/skeleton/skeleton_mesh.h"

#include <algorithm>
#include <numbers>

namespace zarn {

// Goes through the draw order once and closes the open range as soon as a slot can't join it. With
// materials A, none, B, B the third slot closes 0 to 2 with A, and the end closes 2 to 4 with B.
List<SkeletonSubmesh> SplitSkeleton(const Skeleton& skeleton, bool hasOneMaterial,
                                    const List<Ptr<SkeletonSlot>>& separators) {
  List<SkeletonSubmesh> submeshes;
  SkeletonSubmesh next;
  const List<Ptr<SkeletonSlot>>& order = skeleton.drawOrder();
  for (int i = 0; i < order.Count(); ++i) {
    const Ptr<SkeletonSlot>& slot = order[static_cast<size_t>(i)];
    const Ref<Material> material = slot->attachment ? slot->attachment->material : nullptr;
    const bool isSeparator = separators.Contains(slot);
    // A slot without a material never splits; it joins the range that is open.
    const bool isOther = !hasOneMaterial && material && next.material && material != next.material;
    if (isSeparator || isOther) {
      next.endSlot = i;
      next.forceSeparate = isSeparator;
      submeshes.push_back(next);
      next = {.startSlot = i};
    }
    // The first material found stands for the whole range, also when slots without one come before
    // it.
    if (!next.material) next.material = material;
  }
  // The last range is closed here, so even an empty draw order gives one range, from 0 to 0.
  next.endSlot = order.Count();
  submeshes.push_back(next);
  return submeshes;
}

namespace {

// Keeps the colour and texture area of the current slot in fields, which Add sets before any
// vertex is made. It holds the mesh and the options by reference, so both must outlive it.
class Filler {
 public:
  Filler(Mesh& mesh, const SkeletonMeshOptions& options) : mesh(mesh), options(options) {}

  void Add(const Skeleton& skeleton, const SkeletonSlot& slot, int submesh) {
    const Ref<SkeletonAttachment>& attachment = slot.attachment;
    if (!attachment || !attachment->material || !slot.bone()) return;
    color = attachment->color * slot.color * options.tint;
    // Multiplies red, green and blue by alpha but keeps alpha itself: (1, 0.5, 0, 0.5) becomes
    // (0.5, 0.25, 0, 0.5).
    if (options.premultipliesColors) color = (color * color.a).WithAlpha(color.a);
    uv = attachment->uv;
    if (attachment->vertices.empty()) AddRectangle(*slot.bone(), *attachment, submesh);
    else AddShape(skeleton, *slot.bone(), *attachment, submesh);
  }

 private:
  // The part runs from 0 to 1 across the attachment's area of the texture: with uv.x 0.25 and
  // width 0.5, a part of 1 gives 0.75.
  void AddVertex(Vector2 place, Vector2 part) {
    mesh.Vertices().push_back({.position = place * options.scale,
                               .color = color,
                               .uv = {uv.x + part.x * uv.width, uv.y + part.y * uv.height, 0, 0}});
  }

  void AddRectangle(const SkeletonBone& bone, const SkeletonAttachment& attachment, int submesh) {
    const auto first = static_cast<uint32_t>(mesh.Vertices().size());
    const float turn = attachment.rotation * std::numbers::pi_v<float> / 180;
    const float sine = std::sin(turn), cosine = std::cos(turn);
    for (const Vector2 part : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
      // Corners are measured from the centre: width 40 and scaleX 2 give -40 and 40. They are
      // scaled first, then turned, then shifted, and only then does the bone place them.
      const float x = (part.x - 0.5f) * attachment.width * attachment.scaleX;
      const float y = (part.y - 0.5f) * attachment.height * attachment.scaleY;
      AddVertex(bone.LocalToWorld({cosine * x - sine * y + attachment.x, sine * x + cosine * y + attachment.y}), part);
    }
    // Two triangles that share the diagonal from corner 0 to corner 2.
    for (uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) mesh.Triangles(submesh).push_back(first + corner);
  }

  void AddShape(const Skeleton& skeleton, const SkeletonBone& bone, const SkeletonAttachment& attachment, int submesh) {
    const auto first = static_cast<uint32_t>(mesh.Vertices().size());
    for (size_t i = 0; i < attachment.vertices.size(); ++i) {
      const SkeletonVertex& vertex = attachment.vertices[i];
      // The list of weights may be shorter than that of the vertices. A vertex without weights
      // follows the slot's own bone.
      const bool isWeighted = i < attachment.weights.size() && !attachment.weights[i].empty();
      const Vector2 place = bone.LocalToWorld({vertex.x, vertex.y});
      AddVertex(isWeighted ? skeleton.PlaceOf(attachment.weights[i]) : place, {vertex.u, vertex.v});
    }
    const int count = attachment.vertices.Count();
    // Steps by whole triangles, so one or two indices left at the end are ignored.
    for (size_t i = 0; i + 2 < attachment.triangles.size(); i += 3) {
      const int* corners = &attachment.triangles[i];
      // A triangle that names a vertex this attachment doesn't have is left out; with 4 vertices,
      // corners 0 to 3 are valid.
      if (std::any_of(corners, corners + 3, [&](int corner) { return corner < 0 || corner >= count; })) continue;
      for (int j = 0; j < 3; ++j) mesh.Triangles(submesh).push_back(first + static_cast<uint32_t>(corners[j]));
    }
  }

  Mesh& mesh;
  const SkeletonMeshOptions& options;
  Color color;
  Rect uv;
};

}  // namespace

void FillSkeletonMesh(Mesh& mesh, const Skeleton& skeleton, std::span<const SkeletonSubmesh> submeshes,
                      const SkeletonMeshOptions& options) {
  mesh.Clear();
  // The submeshes must exist before the filler adds triangles to them by index. A range that shows
  // nothing still keeps its submesh, so indices match those of the ranges.
  mesh.SetSubMeshCount(static_cast<int>(submeshes.size()));
  Filler filler(mesh, options);
  for (size_t part = 0; part < submeshes.size(); ++part) {
    for (int i = submeshes[part].startSlot; i < submeshes[part].endSlot; ++i) {
      filler.Add(skeleton, *skeleton.drawOrder()[static_cast<size_t>(i)], static_cast<int>(part));
    }
  }
  mesh.MarkChanged();
}

}  // namespace zarn
