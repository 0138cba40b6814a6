#pragma once

namespace zarn {

// OpenGL ES 3 without window and display. IoError where the driver offers none.
class SurfacelessContext {
 public:
  SurfacelessContext();
  ~SurfacelessContext();
  SurfacelessContext(const SurfacelessContext&) = delete;
  SurfacelessContext& operator=(const SurfacelessContext&) = delete;

 private:
  void* display = nullptr;
  void* context = nullptr;
};

}  // namespace zarn
