/*
 * Puts the vertices of a mesh into one buffer and the indices of all its submeshes, end to end,
 * into another. A vertex array remembers both and the layout of Vertex. Draw binds that array,
 * uploads again when the mesh has another version than the buffers, and then draws the range of
 * one submesh.
 */
#include <cstddef>

#include "engine/gfx/gl_objects.h"

namespace zarn {

GlMesh::GlMesh(std::shared_ptr<GlLife> life) : GlCopy(std::move(life)) {
  glGenVertexArrays(1, &layout);
  glGenBuffers(1, &vertices);
  glGenBuffers(1, &indices);
  glBindVertexArray(layout);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  // This binding is stored in the vertex array, so the layout must be bound before it, here and in
  // Draw before Upload.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  const auto describe = [](GLuint place, GLint count, GLenum type, size_t offset) {
    glEnableVertexAttribArray(place);
    // Only bytes are normalized: a colour channel of 255 reaches the shader as 1.0.
    glVertexAttribPointer(place, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex), reinterpret_cast<void*>(offset));
  };
  describe(0, 3, GL_FLOAT, offsetof(Vertex, position));
  describe(1, 3, GL_FLOAT, offsetof(Vertex, normal));
  describe(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
  describe(3, 4, GL_FLOAT, offsetof(Vertex, uv));
  describe(4, 4, GL_FLOAT, offsetof(Vertex, uv1));
}

GlMesh::~GlMesh() {
  if (life.expired()) return;
  glDeleteVertexArrays(1, &layout);
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &indices);
}

void GlMesh::Upload(const Mesh& mesh) {
  version = mesh.Version();
  // The vertex array doesn't restore this binding, so it is made again.
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Vertices().size() * sizeof(Vertex)), mesh.Vertices().data(),
               GL_DYNAMIC_DRAW);
  submeshes.clear();
  size_t count = 0;
  // Submeshes with 6 and 3 indices become {0, 6} and {6, 3}, and the buffer gets room for 9.
  for (int i = 0; i < mesh.subMeshCount(); ++i) {
    submeshes.emplace_back(count, mesh.Triangles(i).size());
    count += mesh.Triangles(i).size();
  }
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(uint32_t)), nullptr, GL_DYNAMIC_DRAW);
  for (int i = 0; i < mesh.subMeshCount(); ++i) {
    glBufferSubData(GL_ELEMENT_ARRAY_BUFFER,
                    static_cast<GLintptr>(submeshes[static_cast<size_t>(i)].first * sizeof(uint32_t)),
                    static_cast<GLsizeiptr>(mesh.Triangles(i).size() * sizeof(uint32_t)), mesh.Triangles(i).data());
  }
}

void GlMesh::Draw(const Mesh& mesh, int submesh) {
  glBindVertexArray(layout);
  if (version != mesh.Version()) Upload(mesh);
  // An unknown submesh throws here, before anything is drawn.
  const auto [first, count] = submeshes.at(static_cast<size_t>(submesh));
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                 reinterpret_cast<void*>(first * sizeof(uint32_t)));
}

}  // namespace zarn
