/*
 * Searches one small tree of objects by type, name, path and tag. The fixture builds the tree anew
 * for each test, and Names turns a list of components into a string of object names, so that both
 * the choice and the order of the results can be compared at once.
 */
#include "engine/bench.h"
#include "engine/core/type.h"
#include "engine/scene/components.h"

namespace zarn {
namespace {

// The names of the objects that the components stand on.
template <class T> std::string Names(const std::vector<Ptr<T>>& components) {
  std::string names;
  // T may be an interface such as IListener, which knows nothing of Component, so the cast has to
  // go across at run time.
  for (const Ptr<T>& component : components) names += dynamic_cast<Component&>(*component).name();
  return names;
}

class Search : public testing::Test {
 protected:
  Bench bench;
  // Below a stand b, d and f, with c under b and e under d. Since d is inactive, e is too,
  // although its own switch is on. The second Mover of f is disabled.
  Ptr<GameObject> top = Bench::Make(R"({name: "a", components: [{$type: "Mover"}, {$type: "Ear"}], children: [
      {name: "b", components: [{$type: "Ear"}], children: [{name: "c", components: [{$type: "Ear"}, {$type: "Mover"}]}]},
      {name: "d", active: false, components: [{$type: "Mover"}], children: [{name: "e", components: [{$type: "Ear"}]}]},
      {name: "f", components: [{$type: "Mover"}, {$type: "Mover", enabled: false}]}]})");
};

TEST_F(Search, GoesDownInAFixedOrder) {
  // Each object comes before its children, and a branch is finished before the next begins. The
  // double f shows that disabled components count, while the inactive d needs the true below.
  EXPECT_EQ(Names(top->GetComponentsInChildren<Mover>()), "acff");
  EXPECT_EQ(Names(top->GetComponentsInChildren<Mover>(true)), "acdff");
  EXPECT_EQ(Names(top->GetComponentsInChildren<IListener>(true)), "abce");
  EXPECT_EQ(Names(top->GetComponentsInChildren(&TypeOf<Mover>(), true)), "acdff");
  EXPECT_EQ(Names(top->GetComponentsInChildren(&TypeOf<IListener>())), "abc");
}

TEST_F(Search, GoesUpFromTheObjectItself) {
  const Transform& c = *top->transform().Find("b/c");
  const Transform& e = *top->transform().Find("d/e");
  EXPECT_EQ(Names(c.GetComponentsInParent<Ear>()), "cba");
  // Without the flag the inactive d is passed over and the search climbs on to a. With it, the
  // nearest Mover wins.
  EXPECT_EQ(e.GetComponentInParent<Mover>()->name(), "a");
  EXPECT_EQ(e.GetComponentInParent<Mover>(true)->name(), "d");
}

TEST_F(Search, OfTheObjectAloneFindsWhatIsInactiveOrDisabled) {
  const Transform& d = *top->transform().Find("d");
  EXPECT_TRUE(d.GetComponent<Mover>());
  EXPECT_FALSE(d.GetComponent<Ear>());
  EXPECT_TRUE(d.GetComponent<Transform>());
  EXPECT_EQ(top->transform().Find("f")->GetComponents<Mover>().size(), 2u);
  EXPECT_EQ(top->GetComponent<IListener>()->Loudness(), 3);
}

TEST_F(Search, ByNameTakesActiveObjectsFirst) {
  GameObject::Create("e");
  // The older e under d is inactive, so the new one at the root is preferred.
  EXPECT_TRUE(GameObject::Find("e")->activeInHierarchy());
  // A path may begin anywhere in the tree, and an inactive object is found if no active one fits.
  // A leading slash ties the path to the root, and no level may be left out, so a/e finds nothing.
  EXPECT_EQ(GameObject::Find("d/e")->Path(), "/a/d/e");
  EXPECT_EQ(GameObject::Find("/e")->Path(), "/e");
  EXPECT_FALSE(GameObject::Find("a/e"));
  EXPECT_FALSE(GameObject::Find("nobody"));
}

TEST_F(Search, ByTagTakesActiveObjectsOnly) {
  top->transform().Find("d")->gameObject().tag = "MainCamera";
  // Unlike Find, this doesn't fall back on an inactive object.
  EXPECT_FALSE(GameObject::FindWithTag("MainCamera"));
  top->transform().Find("f")->gameObject().tag = "MainCamera";
  EXPECT_EQ(GameObject::FindWithTag("MainCamera")->name(), "f");
}

}  // namespace
}  // namespace zarn
