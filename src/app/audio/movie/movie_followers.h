#pragma once

#include "engine/scene/component.h"

namespace zarn {
class Graphic;
class Material;
class MeshRenderer;
class Renderer;
}

namespace zarn::Moxa::Sonavox {

class SonavoxMovieAssist;

// Shows the movie of another component too.
class SonavoxMovieAssistProxy : public Component {
 public:
  Ptr<SonavoxMovieAssist> Assist;
  Ptr<MeshRenderer> MeshRenderer;
  Ptr<Graphic> UIGraphic;

 private:
  void Update() override;

  Ref<Material> m_curMaterial;
};

// Tells the material of another mesh how transparent the movie is, and where it stands on the screen.
class MovieAlphaEffect : public Component {
 public:
  Ptr<MeshRenderer> target;
  Ptr<SonavoxMovieAssist> Movie;
  UNSAVED float movieWidth = 0, movieHeight = 0;

  HIDDEN void Start() override;

 private:
  void Update() override;

  Ptr<Renderer> _movieRender;
};

}  // namespace zarn::Moxa::Sonavox
