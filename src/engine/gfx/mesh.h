#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "engine/scene/named_object.h"

namespace zarn {

class DeviceCopy;
class Json;

struct Vertex {
  Vector3 position;
  Vector3 normal{0, 0, -1};
  Color32 color{255, 255, 255};
  Vector4 uv;
  Vector4 uv1;  // whatever a shader wants besides
};

// Triangles over shared vertices, in groups (submeshes) that can have different materials.
class Mesh : public NamedObject {
 public:
  explicit Mesh(std::string name = {});
  Mesh(const Mesh& other);
  ~Mesh() override;

  // These keep their memory, so that a mesh can be made anew in every frame.
  void Clear();
  HIDDEN void SetVertices(std::span<const Vertex> vertices);
  HIDDEN void SetTriangles(std::span<const uint32_t> indices, int submesh = 0);  // ArgumentError unless 3 for each
  // For whoever writes in place: call MarkChanged afterwards.
  HIDDEN std::vector<Vertex>& Vertices() { return vertices; }
  HIDDEN const std::vector<Vertex>& Vertices() const { return vertices; }
  HIDDEN std::vector<uint32_t>& Triangles(int submesh = 0);
  HIDDEN const std::vector<uint32_t>& Triangles(int submesh = 0) const;  // none when there is no such submesh
  HIDDEN void MarkChanged();

  PROPERTY int vertexCount() const { return static_cast<int>(vertices.size()); }
  PROPERTY int subMeshCount() const { return static_cast<int>(submeshes.size()); }
  void SetSubMeshCount(int count);
  PROPERTY const Bounds& bounds() const;  // of all vertices, unless they were set
  void SetBounds(const Bounds& bounds);

  // Four vertices and two triangles more, from the lower left to the upper right.
  HIDDEN void AddQuad(const Rect& place, const Rect& uv, Color32 color = {255, 255, 255}, float z = 0, int submesh = 0);

  // One triangle that covers the whole target, in clip space.
  HIDDEN static const Ref<Mesh>& FullScreen();

  // {vertices: [[0, 0], [0, 1], [1, 1]], uv: […], normals: […], colors: […], triangles: [0, 1, 2]}; with several
  // submeshes triangles is a list of lists.
  HIDDEN void ReadJson(const Json& data);

  HIDDEN uint32_t Version() const { return version; }
  HIDDEN mutable std::unique_ptr<DeviceCopy> deviceCopy;

 private:
  std::vector<Vertex> vertices;
  std::vector<std::vector<uint32_t>> submeshes{1};
  mutable Bounds box;
  mutable bool isBoxOld = false;
  bool isBoxGiven = false;
  uint32_t version = 1;
};

}  // namespace zarn
