#pragma once

#include <memory>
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

  // It keeps its memory, so that a mesh can be made anew in every frame.
  void Clear();
  PROPERTY List<Vertex> vertices() const { return {ownVertices.begin(), ownVertices.end()}; }
  void SetVertices(List<Vertex> vertices);  // with fewer than before, the triangles go too
  List<int> GetTriangles(int submesh = 0) const;
  // Three vertices for each, which must exist: ArgumentError and IndexError.
  void SetTriangles(const List<int>& corners, int submesh = 0);
  bool isReadable = true;  // others may look at its content

  // For whoever writes in place: call MarkChanged afterwards.
  HIDDEN std::vector<Vertex>& Vertices() { return ownVertices; }
  HIDDEN const std::vector<Vertex>& Vertices() const { return ownVertices; }
  HIDDEN std::vector<uint32_t>& Triangles(int submesh = 0);
  HIDDEN const std::vector<uint32_t>& Triangles(int submesh = 0) const;  // none when there is no such submesh
  HIDDEN void MarkChanged();

  PROPERTY int vertexCount() const { return static_cast<int>(ownVertices.size()); }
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
  std::vector<Vertex> ownVertices;
  std::vector<std::vector<uint32_t>> submeshes{1};
  mutable Bounds box;
  mutable bool isBoxOld = false;
  bool isBoxGiven = false;
  uint32_t version = 1;
};

}  // namespace zarn
