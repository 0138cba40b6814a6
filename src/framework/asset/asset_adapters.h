#pragma once

#include <string>

#include "engine/scene/component.h"

namespace zarn::Moxa::AssetImporters {

// Stands beside an element and gives it the picture of a path for as long as it lives, so that its template
// needs none.
class AssetAdapterBase : public Component {
 public:
  bool m_ignore = false;

  virtual void Sanitize() = 0;  // before the template is saved
  virtual void Bind() = 0;
  virtual void Unbind() = 0;

  HIDDEN void Start() override;
  HIDDEN void OnDestroy() override;
};

class AssetImageAdapter : public AssetAdapterBase {
 public:
  std::string m_refPath;  // of a sprite
  std::string AssetName;
  bool m_autoResize = false;

  void Sanitize() override {}
  void Bind() override;
  void Unbind() override;
  void ClearReference() { m_refPath = AssetName = ""; }
};

class AssetRawImageAdapter : public AssetAdapterBase {
 public:
  std::string m_refPath;  // of a texture
  bool m_autoResize = false;

  void Sanitize() override;
  void Bind() override;
  void Unbind() override;
  void ClearReference() { m_refPath = ""; }
};

}  // namespace zarn::Moxa::AssetImporters
