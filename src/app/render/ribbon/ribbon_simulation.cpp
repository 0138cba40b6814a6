/*
 * Advances chains of bones by one time step per call of Execute. A chain is predicted from its
 * velocities and then walked from root to tip, where a wave, the bend limit and the bone length
 * correct it; the result is mixed into the animated pose by weight. The caller sets pose, matrices
 * and Dt beforehand. Pos and Vel in Bones carry the motion from one step to the next, while
 * segments is scratch space that a step fills anew.
 */
#include "app/render/ribbon/ribbon_simulation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace zarn {

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr float toRadians = pi / 180;

float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
Vector2 TransformDirection(const Matrix4x4& matrix, Vector2 v) { return matrix.MultiplyVector(v).XY(); }
// What has no length keeps the direction that it had.
Vector2 DirectionOf(Vector2 way, Vector2 otherwise) {
  const float length = way.Magnitude();
  return length > 1e-6f ? way / length : otherwise;
}

}  // namespace

void RibbonSimulation::Execute() {
  for (const Ribbon& ribbon : Ribbons) {
    if (ribbon.BoneCount == 0) continue;
    Bone* bones = &Bones[static_cast<size_t>(ribbon.BoneOffset)];
    // Without weight the bones are still carried along in the world, so a chain whose weight rises
    // later starts from the animated pose and not from an old place.
    if (ribbon.Weight <= 0) {
      for (int i = 0; i < ribbon.BoneCount; ++i) {
        bones[i].Pos = LwMatrix.MultiplyPoint(bones[i].BonePos).XY();
        bones[i].LastBonePos = bones[i].BonePos;
        bones[i].LastBoneRot = bones[i].BoneRot;
      }
    } else if (Dt > 0) {  // without time nothing moves
      Move(ribbon, bones);
    }
  }
}

Vector2 RibbonSimulation::RootDirection(const Ribbon& ribbon) const {
  const float angle = (ribbon.RootAngle + ribbon.RootAngleBias) * toRadians;
  const Vector2 way(std::cos(angle) * (SkeletonScale.x < 0 ? -1 : 1), std::sin(angle) * (SkeletonScale.y < 0 ? -1 : 1));
  return DirectionOf(TransformDirection(LwMatrix, way), way);
}

// Where each bone would go if it were alone.
void RibbonSimulation::Predict(const Ribbon& ribbon, const Bone* bones) {
  const float keep = std::max(1 - ribbon.VelDamping * Dt, 0.0f);
  const float scale = ribbon.LengthScale * 0.5f * (std::abs(LwMatrix.m[0][0]) + std::abs(LwMatrix.m[1][1]));
  segments.resize(std::max(segments.size(), static_cast<size_t>(ribbon.BoneCount)));
  for (int i = ribbon.BoneCount - 1; i >= 0; --i) {
    Segment& segment = segments[static_cast<size_t>(i)];
    segment.BoneLength = scale * bones[i].LocalLength;
    segment.Vel = bones[i].Vel * keep;
    segment.Pos = bones[i].Pos + (segment.Vel + bones[i].Vel) * (Dt / 2);
  }
  // The root follows the animation.
  Segment& root = segments[0];
  root.Pos = LwMatrix.MultiplyPoint(bones[0].BonePos).XY();
  // Half the damped velocity and half the measured one: 2 and 6 give 4.
  root.Vel += ((root.Pos - bones[0].Pos) / Dt - root.Vel) / 2;
}

// Lets a bone swing around the one before it. `direction` is the way to that one, the result the way from there.
Vector2 RibbonSimulation::Pull(const Ribbon& ribbon, const Segment& before, Segment& bone, Vector2 root, Vector2 direction) {
  const Vector2 way = bone.Pos - before.Pos;
  const float length = way.Magnitude();
  const Vector2 along = DirectionOf(way, direction);
  const Vector2 across(along.y, -along.x);
  float inwards = -bone.Vel.Dot(along);
  float sidewards = bone.Vel.Dot(across);
  float speed = bone.Vel.Magnitude();

  // A wave that runs away from the root.
  const float distance = root.Dot(bone.Pos - segments[0].Pos);
  const float amplitude = ribbon.WaveAmplitute + ribbon.WaveAmplituteChg * std::abs(distance);
  if (amplitude > 0) {
    const bool travels = ribbon.WaveLength != 0;
    const float phase = ribbon.Phase + (travels ? (ribbon.WaveMoveSpeed * TotalTime - distance) / ribbon.WaveLength : 0);
    const float frequency = travels ? ribbon.WaveMoveSpeed * 2 * pi / ribbon.WaveLength : 0;
    const Vector2 flow =
        root * ribbon.WaveMoveSpeed + Vector2(-root.y, root.x) * (frequency * amplitude * std::cos(2 * pi * phase));
    const float difference = flow.Dot(across) - sidewards;
    // The greater the difference, the stronger the flow takes hold, but it doesn't overshoot: with
    // a factor of 1 a difference of 0.5 adds 0.25, and one of 2 adds the whole 2.
    sidewards += difference * std::min(std::abs(ribbon.FlowEffectFactor * difference), 1.0f);
    speed = std::hypot(inwards, sidewards);
  }

  // It bends only so far.
  const float maxBend = ribbon.MaxBendAngle * toRadians;
  // Rounding can bring the product of two unit vectors slightly above 1, where acos gives no
  // number.
  const float cosine = std::clamp(direction.Dot(along), -1.0f, 1.0f);
  if (cosine < std::cos(maxBend)) {
    const float correction = std::min(ribbon.BendingDamping * Dt, 1.0f);
    // The arc beyond the limit, as the speed that would undo it in one step, times the share to
    // undo: BendingDamping 20 with Dt 0.02 takes back 0.4 of it.
    float push = correction * bone.BoneLength * (std::acos(cosine) - maxBend) / Dt;
    if (Cross(direction, along) < 0) push = -push;
    // A bone that already returns faster keeps its speed. With push 3, sidewards 1 becomes 3 and
    // -5 becomes -2.
    if (push > 0 && sidewards < push) sidewards = std::min(push, sidewards + push);
    else if (push <= 0 && sidewards > push) sidewards = std::max(push, sidewards + push);
    speed = std::max(speed, std::abs(push));
  }

  // It keeps its length.
  const float stretch = length - bone.BoneLength;
  const float spring = ribbon.ElasticDamping * stretch / Dt;
  float limit;
  if (stretch >= 0) {
    const float pull = -before.Vel.Dot(along);
    if (pull > inwards) {
      inwards = pull;
      speed = std::max(speed, pull);
    }
    // A bone that is too far away is set back onto its length here; one that is too near keeps its
    // place, and just its velocity is corrected.
    bone.Pos = before.Pos + along * bone.BoneLength;
    if (inwards < -spring) inwards = std::min(inwards, 0.0f) - spring;
    limit = std::max(speed, spring);
  } else {
    if (inwards > spring) inwards = std::max(inwards, 0.0f) + spring;
    limit = std::max(speed, -spring);
  }
  bone.Vel = across * sidewards - along * inwards;
  // The corrections together may not exceed the limit: parts of 3 and 4 with a limit of 4 have
  // length 5 and shrink to 2.4 and 3.2.
  if (const float now = bone.Vel.Magnitude(); now > limit) bone.Vel *= limit / now;
  return along;
}

void RibbonSimulation::Move(const Ribbon& ribbon, Bone* bones) {
  Predict(ribbon, bones);
  const Vector2 root = RootDirection(ribbon);
  Vector2 direction = root;
  const auto count = static_cast<size_t>(ribbon.BoneCount);
  // From root to tip, because Pull reads the place and velocity that the bone before has just been
  // given.
  for (size_t i = 0; i + 1 < count; ++i) {
    segments[i].Dir = direction = Pull(ribbon, segments[i], segments[i + 1], root, direction);
  }
  segments[count - 1].Dir = direction;

  const float weight = std::min(ribbon.Weight, 1.0f);
  for (size_t i = 0; i < count; ++i) {
    Bone& bone = bones[i];
    const Segment& segment = segments[i];
    bone.Pos = segment.Pos;
    bone.Vel = segment.Vel;
    // The root stays where the animation has it. For the others a weight of 0.25 goes a quarter of
    // the way to the simulated place. BonePos is overwritten, so the caller must set it anew
    // before the next step.
    if (i > 0) bone.BonePos += (WlMatrix.MultiplyPoint(segment.Pos).XY() - bone.BonePos) * weight;
    const Vector2 turned = DirectionOf(TransformDirection(WlMatrix, segment.Dir), bone.BoneRot);
    bone.BoneRot += (turned - bone.BoneRot) * weight;
    bone.LastBonePos = bone.BonePos;
    bone.LastBoneRot = bone.BoneRot;
  }
}

}  // namespace zarn
