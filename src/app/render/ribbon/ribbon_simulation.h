#pragma once

#include <vector>

#include "engine/core/marks.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Chains of bones that swing. Plain values only: it runs on a worker.
struct HIDDEN RibbonSimulation {
  // Waves and dampings as in RibbonAnimConfig.
  struct Ribbon {
    float Weight = 0;
    int BoneOffset = 0, BoneCount = 0;
    float Phase = 0, RootAngle = 0, LengthScale = 1, RootAngleBias = 0, FlowEffectFactor = 0, WaveAmplitute = 0,
          WaveAmplituteChg = 0, WaveLength = 0, WaveMoveSpeed = 0, MaxBendAngle = 0, BendingDamping = 0, VelDamping = 0,
          ElasticDamping = 0;
  };
  struct Bone {
    Vector2 LastBonePos, LastBoneRot;  // the result, in the skeleton
    Vector2 BonePos, BoneRot;          // as the animation has it; the direction of the x axis
    Vector2 Pos, Vel;                  // in the world
    float LocalLength = 0;             // to the bone before
  };

  float TotalTime = 0;
  float Dt = 0;
  Vector2 SkeletonScale{1, 1};
  Matrix4x4 LwMatrix, WlMatrix;  // to the world, and back
  std::vector<Ribbon> Ribbons;
  std::vector<Bone> Bones;

  void Execute();

 private:
  struct Segment {
    Vector2 Pos, Vel, Dir;
    float BoneLength = 0;
  };
  void Move(const Ribbon& ribbon, Bone* bones);
  void Predict(const Ribbon& ribbon, const Bone* bones);
  Vector2 Pull(const Ribbon& ribbon, const Segment& before, Segment& bone, Vector2 root, Vector2 direction);
  Vector2 RootDirection(const Ribbon& ribbon) const;

  std::vector<Segment> segments;
};

}  // namespace zarn
