#pragma once

#include <array>
#include <string>

#include "app/worldgen/stage/stage_boundary_gen.h"
#include "engine/gfx/renderer.h"
#include "engine/scene/game_object.h"
#include "framework/extension/extension.h"

namespace zarn {

// Stands in the logic of a generated stage: what it was generated from and what came out. When the stage is made, it
// builds the decoration anew.
class StageBoundaryGenComp : public Component {
 public:
  int32_t RandSeed = 0;
  GenerateParams GenParams;
  bool DebugDrawBaseCells = false;
  StageGenSpawnPointFlags DebugDrawSpawnPointFlags = StageGenSpawnPointFlags::None;
  List<StageGenSpawnPointData> SpawnPoints;  // seen from here, as all below
  List<DecorateStripe> DecorateStripes;
  List<DecorateGroundGlow> DecorateGroundGlows;
  List<Rect> InnerWallFills;
  UNSAVED Ref<StageGenerateSession> m_GenSessionTemp;  // of the last run

  HIDDEN void Awake() override { instantiateDecorationsFromExistingData(); }
  void RefreshSeed();
  Rect GetGlobalRect() const;
  void validatePosAndGates();  // moves gates away from the corners

  static Ptr<GameObject> ensureChild(GameObject& parent, const std::string& childName);
  static void clearChildren(GameObject& parent) { Moxa::Core::Extension::ClearChildren(parent); }
  void instantiateDecorationsFromExistingData();
  Ptr<GameObject> instantiateDecorationStripes(GameObject& stripeParent, const List<DecorateStripe>& stripes) const;
  Ptr<GameObject> instantiateDecorationGlows(GameObject& glowParent, const List<DecorateGroundGlow>& glows) const;
  Ptr<GameObject> instantiateInnerWallFills(GameObject& fillParent, const List<Rect>& fills) const;

  // From what the last run has left.
  void instantiateBoundaryModels(GameObject& wallParent) const;
  Ptr<GameObject> instantiateOneBoundaryModel(const BoundaryModelPlacement& placement, GameObject& wallParent) const;
  void instantiateAirwalls(GameObject& wallParent) const;
  // Walls are where something below `wallColliderInput` stands.
  static void generateBoundaryCollisionFieldByExistingColliders(StageGenerateSession& session,
                                                                Ptr<Transform> wallColliderInput);

  void ClearAll() {}
  void genSpawnPoints() {}
  void CustomVisualizeCollider() {}
  void CustomVisualizeColliderClear() {}
  void CustomGenWallModel() {}
  void CustomGenWallModel_PostProc() {}
  void GenerateFinalDataForRunning() {}
};

class StageBoundaryGenModelConfigTypePool {
 public:
  HIDDEN List<StageGenBoundsModelConfRow> UnitSize, Large;
};

class StageBoundaryGenModelConfigPoolGroup {
 public:
  HIDDEN std::array<StageBoundaryGenModelConfigTypePool, 13> Types;  // by StageGenBoundsModelType
};

}  // namespace zarn
