/*
 * Blurs pictures, either through a chain of smaller targets or by smearing back and forth between
 * two. LevelBlur halves the picture step by step and combines the levels on the way up; Blur mixes
 * the outcome with the source, while BlurGlobalTexture can leave it under a name and passes the
 * source on. QuickBlur runs a chain of its own that ends in _BlurResult. The effects return false
 * when they haven't drawn the destination. BlurInLevels records its levels in the object, so
 * ReleaseLevels has to follow before the next call.
 */
#include "app/render/postprocess/blur.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/shader_id.h"
#include "app/render/postprocess/level_chain.h"

namespace zarn {

namespace {

constexpr int mostLevels = 16;
const auto downIds = BlurHelper::Names<mostLevels>("_BlurIterDown_{0}");
const auto upIds = BlurHelper::Names<mostLevels>("_BlurIterUp_{0}");
const auto directionalIds = BlurHelper::Names<2>("_DirectionalBlurIter_{0}");
const auto radialIds = BlurHelper::Names<2>("_RadialBlurIter_{0}");
const PropertyId blurResult = PropertyToID("_BlurResult"), blurSource = PropertyToID("_BlurSource"),
                 lastUp = PropertyToID("_LastUpTex");

enum Pass { Down = 1, Up = 2, Apply = 3 };

auto QuickIds() {
  auto ids = BlurHelper::GetBlurTempRtId();
  ids[0] = blurResult;
  return ids;
}
// Has to stand below blurResult, which QuickIds puts in place of the first name.
const auto quickIds = QuickIds();

}  // namespace

// Needs a material, which both callers check first. With four iterations and a shortest side of 8,
// 1920x1080 goes down through 960x540, 480x270 and 240x135 to 120x67, and comes back up to
// 960x540.
PropertyId LevelBlur::BlurInLevels(const RenderTarget& source, int width, int height, int most, int shortest,
                                   PropertyId result) {
  const Ref<zarn::Material> material = Material();
  levels = 0;
  hasResult = result != PropertyId::None;
  RenderTarget current = source;
  // The bound of 16 keeps a large iteration from running past the name tables.
  for (const int limit = std::min({iteration, most, mostLevels}); levels < limit; ++levels) {
    // Checked before halving, so the new sides can't fall below the limit: with 8, a side of 16 is
    // still halved and one of 15 is not.
    if (width < shortest * 2 || height < shortest * 2) break;
    width /= 2;
    height /= 2;
    const auto level = static_cast<size_t>(levels);
    // The largest target on the way up takes the caller's name, so that the last step lands there.
    GetRT(level == 0 && hasResult ? result : upIds[level], width, height, LevelFormat());
    GetRT(downIds[level], width, height, LevelFormat());
    Blit(current, downIds[level], material, Down);
    current = downIds[level];
  }
  if (levels == 0) return PropertyId::None;
  MaterialExtensions::SetKeyword(*material, "_ADDITIVE", addtiveUpSample);
  // Starts one above the smallest level, whose picture is the first input. With three levels, down
  // 2 is drawn into up 1 beside down 1, then up 1 into the largest beside down 0.
  for (int j = levels - 2; j >= 0; --j) {
    const auto level = static_cast<size_t>(j);
    const PropertyId up = j == 0 && hasResult ? result : upIds[level];
    buffer->SetGlobal(lastUp, downIds[level]);
    Blit(current, up, material, Up);
    current = up;
  }
  // A single level skips the way up, so the named target would stay empty without this copy.
  if (hasResult && levels == 1) {
    Blit(current, result, nullptr, 0);
    current = result;
  }
  return current.temporary;
}

// Call it only after the last read of the blurred picture, which is among the released targets
// unless it has the caller's name. Setting levels to 0 makes a second call do nothing.
void LevelBlur::ReleaseLevels() {
  for (int j = 0; j < levels; ++j) {
    const auto level = static_cast<size_t>(j);
    if (j > 0 || !hasResult) ReleaseRT(upIds[level]);
    ReleaseRT(downIds[level]);
  }
  levels = 0;
}

bool Blur::BlurInto(const RenderTarget& source, const RenderTarget& destination, int width, int height) {
  const Ref<zarn::Material> material = Material();
  if (!material) return false;
  // None when a side is shorter than 16 or iteration isn't positive; no target has been taken
  // then.
  const PropertyId blurred = BlurInLevels(source, width, height, BlurHelper::MAX_ITERATION, 8);
  if (blurred == PropertyId::None) return false;
  buffer->SetGlobal(ShaderID::SourceTex, source);
  material->SetFloat("_BlurThreashold", blurThreashold);
  material->SetFloat("_BlurRange", blurRange);
  Blit(blurred, destination, material, Apply);
  ReleaseLevels();
  return true;
}

bool Blur::DoRender(RenderTarget source, RenderTarget destination, int width, int height) {
  return BlurInto(source, destination, width, height);
}

// The result keeps a target of its own until the next picture replaces it: others read it meanwhile.
bool BlurGlobalTexture::DoRender(RenderTarget source, RenderTarget destination, int width, int height) {
  if (!Material()) return false;
  const PropertyId name = textureName.empty() ? PropertyId::None : PropertyToID(textureName);
  if (BlurInLevels(source, width, height, mostLevels, 2, name) == PropertyId::None) return false;
  // The source goes on unchanged, as the blurred picture is meant for other readers.
  Blit(source, destination, nullptr, 0);
  ReleaseLevels();
  return true;
}

bool QuickBlur::Prepare(const RenderTarget& source, int width, int height) {
  const float fineness = std::clamp(pixels, 1.0f, 128.0f);
  const float smallest = std::max(1080 / fineness, 8.0f);
  // More pixels mean a smaller last level and so more steps: 64 allows 4, 20 allows 3 and 16
  // allows 2.
  const int most = fineness >= 32 ? 4 : fineness > 16 ? 3 : 2;
  const int largest = BlurHelper::GetIterLimit(width, height, most, smallest) - 1;
  // Negative when the shorter side is less than about twice the smallest level.
  if (largest < 0) return false;
  const Ref<zarn::Material> material = Material();
  RenderTarget current = source;
  const int made =
      MakeLevels(width / 2, height / 2, largest, smallest, BlurHelper::MAX_ITERATION, [&](int index, int w, int h) {
        const PropertyId level = quickIds[static_cast<size_t>(index)];
        GetRT(level, w, h);
        Blit(current, level, material, DownPass);
        current = level;
      });
  // Starts at made - 2 because the last level made is already the current picture. The walk ends
  // at name 0, _BlurResult, the only target left for DoRender to release.
  for (int level = made - 2; level >= 0; --level) {
    const PropertyId larger = quickIds[static_cast<size_t>(level)];
    Blit(current, larger, material, UpPass);
    ReleaseRT(current.temporary);
    current = larger;
  }
  return made > 0;
}

bool QuickBlur::DoRender(RenderTarget source, RenderTarget destination, int width, int height) {
  const Ref<zarn::Material> material = Material();
  if (!material || !Prepare(source, width, height)) return false;
  // Nothing may be read and written at once.
  const bool isInPlace = source == destination;
  if (isInPlace) {
    GetRT(blurSource, width, height);
    Blit(source, blurSource, nullptr, 0);
  }
  buffer->SetGlobal(ShaderID::SourceTex, isInPlace ? RenderTarget(blurSource) : source);
  material->SetFloat("_BlurThreashold", blurThreashold);
  material->SetFloat("_BlurRange", blurRange);
  // Without threshold and range the shader gets a keyword of its own; values below 0.0001 count as
  // zero.
  MaterialExtensions::SetKeyword(*material, "_ZeroRange", blurThreashold < 1e-4f && blurRange < 1e-4f);
  Blit(blurResult, destination, material, Apply);
  if (isInPlace) ReleaseRT(blurSource);
  ReleaseRT(blurResult);
  return true;
}

bool SmearBlur::Smear(const RenderTarget& source, const RenderTarget& destination, int width, int height,
                      const std::array<PropertyId, 2>& swap) {
  const Ref<zarn::Material> material = Material();
  // Leaves before any target is taken.
  if (!material || iteration <= 0) return false;
  buffer->SetGlobal(ShaderID::SourceTex, source);
  material->SetFloat("_Threshold", threshold);
  material->SetFloat("_Distance", distance);
  // Two targets are needed because a step can't read the one it writes. Three iterations go from
  // the source to 1, 0 and 1 again, so the source is never overwritten.
  for (const PropertyId id : swap) GetRT(id, width, height);
  RenderTarget current = source;
  for (int i = 1; i <= iteration; ++i) {
    const PropertyId next = swap[static_cast<size_t>(i % 2)];
    Blit(current, next, material, 1);
    current = next;
  }
  Blit(current, destination, material, 2);
  for (const PropertyId id : swap) ReleaseRT(id);
  return true;
}

bool DirectionalBlur::DoRender(RenderTarget source, RenderTarget destination, int width, int height) {
  // The angle becomes a unit vector: 0 degrees gives (1, 0) and 90 gives about (0, 1).
  const float radians = direction * std::numbers::pi_v<float> / 180;
  if (const Ref<zarn::Material> material = Material()) {
    material->SetVector("_Direction", {std::cos(radians), std::sin(radians), 0, 0});
  }
  return Smear(source, destination, width, height, directionalIds);
}

bool RadialBlur::DoRender(RenderTarget source, RenderTarget destination, int width, int height) {
  if (const Ref<zarn::Material> material = Material()) material->SetVector("_Center", {center.x, center.y, 0, 0});
  return Smear(source, destination, width, height, radialIds);
}

}  // namespace zarn
