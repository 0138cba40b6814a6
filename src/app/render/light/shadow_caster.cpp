#include "app/render/light/shadow_caster.h"

#include <algorithm>

namespace zarn {

namespace {

std::vector<Ptr<Renderer>> renderers;

}  // namespace

const std::vector<Ptr<Renderer>>& ShadowCaster::AllRenderers() { return renderers; }

void ShadowCaster::OnEnable() {
  if (_render && std::ranges::find(renderers, _render) == renderers.end()) renderers.push_back(_render);
}

// Also a renderer that has gone before its caster.
void ShadowCaster::OnDisable() {
  std::erase_if(renderers, [this](const Ptr<zarn::Renderer>& renderer) { return !renderer || renderer == _render; });
}

}  // namespace zarn
