/*
 * Keeps other renderers in step with a movie. SonavoxMovieAssistProxy puts the movie's own
 * material on a mesh or a UI graphic, while MovieAlphaEffect leaves the target its material and
 * copies the movie's texture, placement and screen corners into it in each frame.
 */
#include "app/audio/movie/movie_followers.h"

#include "app/audio/movie/sonavox_movie_assist.h"
#include "engine/gfx/camera.h"
#include "engine/ui/graphics/ui_mesh.h"

namespace zarn::Moxa::Sonavox {

void SonavoxMovieAssistProxy::Update() {
  // If both are set, the mesh renderer wins and the graphic is left alone.
  const Ptr<Renderer> shown = MeshRenderer ? Ptr<Renderer>(MeshRenderer) : Ptr<Renderer>(UIGraphic);
  // The material is assigned only when the movie's has changed since the last time, not in each
  // frame.
  if (!Assist || !shown || Assist->GetMaterial().Get() == m_curMaterial.Get()) return;
  m_curMaterial = Assist->GetMaterial();
  shown->SetSharedMaterial(m_curMaterial);
  if (const auto mesh = shown->GetComponent<UIMesh>()) mesh->ResetMaterial();
}

void MovieAlphaEffect::Start() {
  // The renderer is looked up only here, so a Movie assigned after Start leaves it empty and
  // Update does nothing.
  _movieRender = Movie ? Movie->GetComponent<Renderer>() : nullptr;
  Update();
}

void MovieAlphaEffect::Update() {
  static const PropertyId alphaPlace = PropertyToID("_MovieAlphaTexture_ST"), picture = PropertyToID("_TextureA"),
                          movieTexture = PropertyToID("_MovieTexture"), texturePlace = PropertyToID("_MovieTexture_ST"),
                          mainPlace = PropertyToID("_MovieMainST"), bounds = PropertyToID("_TargetBounds");
  const Ref<Material> movie = Movie ? Movie->GetMaterial() : nullptr;
  const Ref<Material> shown = target ? target->sharedMaterial() : nullptr;
  if (!_movieRender || !movie || !shown || !movie->HasProperty(alphaPlace)) return;
  shown->EnableKeyword("ANDROID_MODE");
  shown->SetTexture(movieTexture, movie->GetTexture(picture));
  shown->SetVector(mainPlace, movie->GetVector("_MainTex_ST"));
  shown->SetVector(texturePlace, movie->GetVector(alphaPlace));

  const Vector3 half = _movieRender->bounds().extents, place = Movie->transform().position();
  // Extents are half sizes: 1.5 makes a width of 3.
  movieWidth = half.x * 2;
  movieHeight = half.y * 2;
  const Ptr<Camera> camera = Camera::main();
  if (!camera) return;
  const Vector3 from = camera->WorldToScreenPoint({place.x - half.x, place.y - half.y, place.z});
  const Vector3 to = camera->WorldToScreenPoint({place.x + half.x, place.y + half.y, place.z});
  // Two opposite corners in screen coordinates: x and y of the lower left, then of the upper
  // right. Without a main camera the former value stays.
  shown->SetVector(bounds, {from.x, from.y, to.x, to.y});
}

}  // namespace zarn::Moxa::Sonavox
