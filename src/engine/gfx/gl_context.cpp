/*
 * Opens Mesa's surfaceless display, chooses a configuration for OpenGL ES 3 and makes a context
 * current on the calling thread, where GL calls work from then on. Each step needs the result of
 * the one before, and the destructor undoes them in reverse.
 */
#include "engine/gfx/gl_context.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "engine/core/error.h"
#include "engine/core/format.h"

namespace zarn {

SurfacelessContext::SurfacelessContext() {
  const auto check = [](bool isGood, const char* step) {
    if (!isGood) throw IoError(Format("There is no OpenGL ES: {0} failed with {1:X4}.", step, eglGetError()));
  };
  display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  check(display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr), "opening a display");
  const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_NONE};
  EGLConfig config = nullptr;
  EGLint found = 0;
  // eglChooseConfig also succeeds when nothing matches, so the number found is checked as well.
  check(eglBindAPI(EGL_OPENGL_ES_API) && eglChooseConfig(display, wanted, &config, 1, &found) && found > 0,
        "choosing a form");
  const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
  context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
  check(context != EGL_NO_CONTEXT && eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context), "making a context");
}

SurfacelessContext::~SurfacelessContext() {
  // EGL puts off destroying a context while it is current, so it is released first.
  eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroyContext(display, context);
  eglTerminate(display);
}

}  // namespace zarn
