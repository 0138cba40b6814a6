#pragma once

#include "engine/core/task.h"
#include "engine/core/type.h"
#include "engine/scene/game_object.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn::Moxa::Core {

// A manager: made from its template and started by the organizer, stopped by it in reverse order.
class ISingletonBehaviour : public DelegatedBehaviour {
 public:
  bool Inited = false;  // stays true once the manager was started

  virtual void Init() = 0;
  virtual void Uninit() = 0;
  virtual void ReleaseCache() {}

 protected:
  // What a manager does in its start and end.
  virtual void InitSingleton() {}
  virtual void UninitSingleton() {}
};

// Managers whose start takes several frames. They call `Init` where they count as started.
class IAsyncInitSingleton {
 public:
  virtual ~IAsyncInitSingleton() = default;
  virtual Task<> InitAsync() = 0;
};

template <class T> class SingletonBehaviour : public ISingletonBehaviour {
 public:
  // Null before the manager exists and after it was stopped: it is never made here.
  PROPERTY static Ptr<T> Instance() { return s_instance; }

  void Init() override {
    InitSingleton();
    Inited = true;
  }
  void Uninit() override {
    UninitSingleton();
    s_instance = nullptr;
  }

  HIDDEN void Awake() override { s_instance = static_cast<T*>(this); }
  HIDDEN void OnDestroy() override {
    ISingletonBehaviour::OnDestroy();
    s_instance = nullptr;  // whichever it is
  }

 protected:
  static inline Ptr<T> s_instance;
};

// The object that carries the hidden helpers of the whole program.
class PersistentGameObject {
 public:
  PROPERTY static Ptr<GameObject> Instance();
};

// A hidden helper, made when somebody first asks for it.
template <class T> class SingletonComponent : public Component {
 public:
  PROPERTY static Ptr<T> Instance() {
    if (!instance) instance = PersistentGameObject::Instance()->AddComponent<T>();
    return instance;
  }

  // Nobody may move or end the shared object through one of its helpers.
  PROPERTY GameObject& gameObject() const {
    throw InvalidOperationError("Accessing gameObject from SingletonComponent is not allowed.");
  }
  PROPERTY Transform& transform() const {
    throw InvalidOperationError("Accessing transform from SingletonComponent is not allowed.");
  }

 private:
  static inline Ptr<T> instance;
};

}  // namespace zarn::Moxa::Core

namespace zarn::Moxa {

// A plain object that exists once, from the first time that somebody asks for it.
template <class T> class Singleton : public Object {
 public:
  PROPERTY static Ref<T> Instance() {
    if (!_instance) _instance = MakeRef<T>();
    return _instance;
  }
  static void ReleaseInstance() { _instance = nullptr; }

 private:
  static inline Ref<T> _instance;
};

// A copy of the template at `path`, called `name`; null when there is none, or no assets yet.
Ptr<GameObject> MakeShortTermObject(const std::string& path, const std::string& name);

// A manager that lives as long as the scene in which somebody first needed it.
template <class T> class ShortTermSingleton : public Component {
 public:
  PROPERTY static std::string AssetPath() { return "Singleton/ShortTerm/" + ClassName(); }
  PROPERTY static Ptr<T> Instance() {
    if (s_instance) return s_instance;
    const Ptr<GameObject> made = MakeShortTermObject(AssetPath(), ClassName() + "(STS)");
    s_instance = made ? made->GetComponent<T>() : nullptr;
    if (!s_instance) s_instance = GameObject::Create(ClassName())->AddComponent<T>();
    return s_instance;
  }
  PROPERTY static Ptr<T> WeakInstance() { return s_instance; }  // never makes one

  HIDDEN void OnDestroy() override {
    if (s_instance == this) s_instance = nullptr;
  }

 private:
  static std::string ClassName() { return std::string(zarn::TypeOf<T>().Name()); }

  static inline Ptr<T> s_instance;
};

}  // namespace zarn::Moxa
