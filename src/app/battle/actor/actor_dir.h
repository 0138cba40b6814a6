#pragma once

#include "app/battle/fwd.h"
#include "engine/core/object.h"
#include "fixed/fp_vector.h"

namespace zarn {

// Where an actor faces. Most only face left or right; bullets fly any way.
class ActorDir : public Object {
 public:
  Fp2 m_Dir{1, 0}, m_DirUp{0, 1};

  PROPERTY Fp2 DirV() const { return m_Dir; }
  PROPERTY Fp2 DirUpV() const { return m_DirUp; }
  PROPERTY Fp Dir() const;  // -1, 0 or 1
  bool ChangeDir(Fp value);
  void ChangeDir2(Fp2 dir);
  Fp2 TransformDirToGlobal(Fp2 localDir, ActorGetDirectionType dirType = ActorGetDirectionType::Default) const;
  Fp2 TransformDirToLocal(Fp2 gDir, ActorGetDirectionType dirType = ActorGetDirectionType::Default) const;
  Fp GetRotateDegree() const;
};

}  // namespace zarn
