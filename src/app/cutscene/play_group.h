#pragma once

#include <string>

#include "app/cutscene/cutscene.h"

namespace zarn::Vantor {

// Plays the cutscenes below an object one after the other, in one of several patterns: rows of lists, cells of grids.
class CutScenePlayGroup : public Component {
 public:
  enum class EPlayMode : int32_t { OneByOne = 0, RowByRow = 1, ColByCol = 2, CornerToCorner = 3, MiddleToSide = 4 };
  enum class EPickMode : int32_t { AllChild = 0, NodeName = 1 };
  enum class EOrderMode : int32_t { Hierarchy = 0, NodeNameSerialNumber = 1, TransformPos = 2 };

  Ptr<GameObject> Container;
  float IntervalTime = 0;        // seconds between the first two starts
  float IntervalTimeChange = 0;  // longer or shorter with each further one
  float MinIntervalTime = 0.02f;
  EPickMode PickMode = EPickMode::AllChild;
  std::string PickName;
  EOrderMode OrderMode = EOrderMode::Hierarchy;
  EPlayMode PlayMode = EPlayMode::OneByOne;
  bool IsGrid = false;  // OneByOne goes through rows and columns
  int32_t RowCount = 0, ColCount = 0;  // one of them may be left to the count of members
  bool MoveAlongRow = false, StartFromTop = false, StartFromLeft = false;
  bool PositiveOrder = true;  // from the first, or from the middle
  std::string SectionName;    // that each plays; without one all of it
  UNSAVED bool IsActive = false;
  UNSAVED float Duration = 0;  // about how long all of it takes
  Event<bool> OnPlayEnd;       // whether it came to its end

  void Init();  // finds the members
  void Prepare(bool force);
  void PrepareAndPlay(bool force);
  void EditorPlay() { PrepareAndPlay(true); }
  void Play();
  void Stop();
  void Rewind();
  void Complete();  // all of them at their ends, at once
  float GetDelayTime(int32_t step) const;

  HIDDEN void OnDisable() override { Halt(); }

 private:
  struct Member {
    Ptr<Cutscene> cutscene;
    int32_t X = 0, Y = 0, Index = 0;  // what they are ordered by
    float DelayTime = 0;
    bool Played = false, Finished = false;
  };

  void Update() override;
  void Halt();
  void CheckStarts();
  void Sort();
  void SetDelays();
  void DelayInLine();
  void DelayFromMiddle();
  void DelayInGrid();
  void DelayFromCorner();
  template <class F> void DelayBySteps(F&& stepOf);
  int32_t Rows() const;  // as far as they can be told
  int32_t Columns() const;

  List<Member> m_cutScenes;
  float m_startPassTime = 0;   // -1: nothing runs
  bool m_inited = false;
};

}  // namespace zarn::Vantor
