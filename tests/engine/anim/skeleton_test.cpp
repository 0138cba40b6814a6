/*
 * Checks how the bones, tracks, skins, mesh and separators of a skeleton work together, on one
 * small figure read from JSON. The fixture reads the data, puts an animation component on a new
 * object and initializes it, so that each test begins with a fresh figure. From there a test turns
 * bones by hand or sets animations on tracks, lets time pass with bench.Step, where one step is
 * 0.1 seconds, and reads back bones, slots, mesh or notes. Listeners write short notes in the
 * order they are called, so one string shows both what happened and when.
 */
#include "animation_bench.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

// A body with an arm on its right, whose hand stands a unit further.
constexpr const char* figure = R"({$type: 'SkeletonData',
  bones: [{name: 'body', y: 1}, {name: 'arm', parent: 'body', x: 1}, {name: 'hand', parent: 'arm', x: 1}],
  slots: [{name: 'body', bone: 'body', attachment: 'body'}, {name: 'arm', bone: 'arm', attachment: 'arm'},
          {name: 'hand', bone: 'hand', attachment: 'open'}],
  skins: [
    {name: 'default', attachments: {body: {body: {}}, arm: {arm: {}}, hand: {open: {}, fist: {}}}},
    {name: 'gloves', attachments: {hand: {open: {region: 'glove'}}}}],
  atlases: [{regions: {body: {rect: [0, 0, 100, 200]}, arm: {rect: [100, 0, 100, 50]}, open: {rect: [0, 200, 50, 50]},
                       fist: {rect: [50, 200, 50, 50]}, glove: {material: 1, rect: [0, 0, 50, 50]}}}],
  animations: [
    {name: 'wave', duration: 1, bones: [{bone: 'arm', rotation: {keys: [[0, 0, 90], [1, 90, 90]]}}],
     slots: [{slot: 'hand', attachments: [{time: 0.5, attachment: 'fist'}]}],
     events: [{time: 0, name: 'up'}, {time: 0.5, name: 'top'}]},
    {name: 'nod', duration: 0.5, bones: [{bone: 'body', rotation: {keys: [[0, 10]]}}]},
    {name: 'lean', duration: 1, bones: [{bone: 'arm', rotation: {keys: [[0, -40]]}}],
     drawOrder: [{time: 0.5, slots: ['hand', 'arm', 'body']}]}]})";

// Members are built in the order they stand here, and Show uses data, so data has to stay above
// shown.
class SkeletonTest : public testing::Test {
 protected:
  AnimationBench bench;
  Ref<SkeletonData> data = Read();
  Ptr<SkeletonAnimation> shown = Show();

  // The figure has bare keys and single quotes, which strict JSON forbids, hence the lenient mode.
  // ThrowProblems comes before the data is touched, so a mistake in the figure shows up here and
  // not as an odd result in a test.
  static Ref<SkeletonData> Read() {
    DataReader reader("test");
    Ref<SkeletonData> data = reader.Create<SkeletonData>(Json::Parse(figure, Json::Mode::Lenient));
    reader.ThrowProblems();
    // The glove's region asks for material 1, so the atlas needs two. They are separate objects,
    // which lets the submesh test replace one and leave the other.
    data->atlases[0]->materials = {MakeRef<Material>("Sprite"), MakeRef<Material>("Sprite")};
    return data;
  }
  Ptr<SkeletonAnimation> Show() {
    const Ptr<GameObject> object = GameObject::Create("Figure");
    const Ptr<SkeletonAnimation> animation = object->AddComponent<SkeletonAnimation>();
    animation->skeletonData = data;
    // The skeleton that Bones() hands out comes from skeletonData, so the data has to be set
    // before this call.
    animation->Initialize(true);
    return animation;
  }
  Skeleton& Bones() { return *shown->skeleton(); }
  void Play(const char* name, bool loop = false) { shown->tracks()->SetAnimation(0, data->FindAnimation(name), loop); }
  Vector2 Hand() { return Bones().FindBone("hand")->worldPosition(); }
  Mesh& Drawn() { return *shown->GetComponent<MeshFilter>()->sharedMesh; }
};

TEST_F(SkeletonTest, BonesMoveWhatHangsOnThem) {
  // Offsets add up along the parents: the body is at (0, 1), the arm at (1, 1) and the hand at (2,
  // 1).
  EXPECT_EQ(Hand(), Vector2(2, 1));
  Bones().FindBone("arm")->rotation = 90;
  Bones().UpdateWorldTransform();
  // The arm turns around its own place (1, 1), so the hand's offset (1, 0) becomes (0, 1).
  EXPECT_EQ(Hand(), Vector2(1, 2));
  EXPECT_NEAR(Bones().FindBone("hand")->worldRotation(), 90, 1e-3f);
  Bones().scaleX = -1;
  Bones().UpdateWorldTransform();
  // The scale belongs to the whole skeleton and mirrors x from 1 to -1.
  EXPECT_EQ(Hand(), Vector2(-1, 2));
  // MoveTo takes a place in the skeleton's space, not an offset from the parent. The hand reaches
  // (3, 4) although the arm above it is turned by 90 degrees and the skeleton is mirrored.
  Bones().FindBone("hand")->MoveTo({3, 4});
  Bones().UpdateWorldTransform();
  EXPECT_EQ(Hand(), Vector2(3, 4));
}

TEST_F(SkeletonTest, PlaysByTimeAndTellsWhatItPasses) {
  const auto note = [](const char* what) {
    return [what](Ref<SkeletonTrackEntry> entry) { Bench::Note(what + entry->animation->name); };
  };
  shown->tracks()->started.Add(note("+"));
  shown->tracks()->ended.Add(note("-"));
  shown->tracks()->completed.Add(note("="));
  shown->tracks()->eventPassed.Add([](Ref<SkeletonTrackEntry>, SkeletonEvent event) { Bench::Note(event.name); });
  Play("wave", true);
  // Half a second brings the arm half way from 0 to 90 degrees, and stands exactly on the keys
  // that change the hand and pass "top". A key counts as reached when the time equals it.
  bench.Step(5);
  EXPECT_NEAR(Bones().FindBone("arm")->rotation, 45, 1e-3f);
  EXPECT_EQ(Bones().FindSlot("hand")->attachment, data->skins[0]->Find("hand", "fist"));
  EXPECT_EQ(bench.TakeNotes(), "+wave up top");
  // At 1.1 seconds the loop has come round once: "=" tells of the full pass, then "up" at time 0
  // is passed again. "top" is not due before 1.5.
  bench.Step(6);
  EXPECT_EQ(bench.TakeNotes(), "=wave up");
  const Ref<SkeletonTrackEntry> entry = shown->tracks()->GetCurrent(0);
  Play("nod");
  // A replaced entry tests as false at once, before the next step, even though this Ref still
  // names it.
  EXPECT_FALSE(entry);
  bench.Step(8);
  // The old entry ends before the new one starts. "nod" lasts 0.5 seconds and does not loop, so
  // eight steps complete it just once.
  EXPECT_EQ(bench.TakeNotes(), "-wave +nod =nod");
}

// Only an empty animation in between, or a fade, brings the old one's bones back.
TEST_F(SkeletonTest, OldPosesStayUnlessTheyAreWipedOut) {
  // Runs one change against the same start: the arm has been waved to 45 degrees when change is
  // called. The 0.05 seconds after it are half of the 0.1 second fades used below.
  const auto armAfter = [&](auto change) {
    // Clears away what the case before has left on the bones, since a new animation alone would
    // not.
    Bones().SetToSetupPose();
    Play("wave");
    bench.Step(5);
    change();
    shown->Advance(0.05f);
    return std::round(Bones().FindBone("arm")->rotation);
  };
  // "nod" has keys for the body only, so nothing writes to the arm and it keeps its 45 degrees.
  EXPECT_EQ(armAfter([&] { Play("nod"); }), 45);
  EXPECT_EQ(armAfter([&] {
              shown->tracks()->SetEmptyAnimation(0, 0);
              Play("nod");
            }),
            0);
  // With no animation left on the track, the arm is back at its setup rotation too.
  EXPECT_EQ(armAfter([&] { shown->tracks()->ClearTrack(0); }), 0);
  data->defaultMix = 0.1f;
  // Half way is 2.5, which std::round takes away from zero to 3. The fade starts from the 45
  // degrees at the change, not from the 49.5 that "wave" would reach 0.05 seconds later.
  EXPECT_EQ(armAfter([&] { Play("lean"); }), 3);  // half way from 45 to -40
  // An empty animation fades towards the setup pose: half of 45 is 22.5, rounded to 23.
  EXPECT_EQ(armAfter([&] { shown->tracks()->SetEmptyAnimation(0, 0.1f); }), 23);
}

TEST_F(SkeletonTest, HigherTracksGoOverLowerOnes) {
  Play("wave");
  // Track 2 is set before track 1, so it is the number of a track that decides what goes on top,
  // not the order of the calls.
  shown->tracks()->SetAnimation(2, data->FindAnimation("lean"), true);
  shown->tracks()->SetAnimation(1, data->FindAnimation("nod"), true);
  bench.Step(5);
  // "wave" on track 0 turns the arm as well, but "lean" on track 2 is applied over it. "nod"
  // shares no bone with either, so its 10 degrees on the body come through.
  EXPECT_EQ(Bones().FindBone("arm")->rotation, -40);
  EXPECT_EQ(Bones().FindBone("body")->rotation, 10);
  EXPECT_EQ(Bones().drawOrder()[0]->name(), "hand");
  shown->tracks()->ClearTrack(2);
  bench.Step();
  // "wave" has gone on underneath all the time: after six steps it is at 0.6 * 90 = 54 degrees.
  // The draw order "lean" had set is gone along with its track.
  EXPECT_NEAR(Bones().FindBone("arm")->rotation, 54, 1e-3f);
  EXPECT_EQ(Bones().drawOrder()[0]->name(), "body");
}

TEST_F(SkeletonTest, SkinsChangeWhatSlotsShow) {
  // The hands of the default skin name no region of their own, so an empty string stands for them
  // and "glove" for the other skin.
  const auto handShows = [&] { return Bones().FindSlot("hand")->attachment->region; };
  EXPECT_EQ(handShows(), "");
  Bones().SetSkinByName("gloves");
  EXPECT_EQ(handShows(), "glove");
  Bones().SetAttachment("hand", "fist");  // the gloves have none
  EXPECT_EQ(handShows(), "");
  const Ref<SkeletonSkin> mixed = MakeRef<SkeletonSkin>("Mix-Skin");
  // The default skin goes in first and the gloves second. Both have an "open" for the hand, and
  // the later one replaces the earlier.
  for (const Ref<SkeletonSkin>& skin : data->skins) mixed->AddSkin(*skin);
  Bones().SetSkin(mixed);
  // The slot was last given "fist"; the setup pose names "open" again, which the mixed skin
  // answers with the glove.
  Bones().SetSlotsToSetupPose();
  EXPECT_EQ(handShows(), "glove");
  Bones().SetAttachment("hand", "");
  EXPECT_FALSE(Bones().FindSlot("hand")->attachment);
}

TEST_F(SkeletonTest, DrawsASubmeshForEachMaterial) {
  bench.Step();
  // Three slots with four corners each make 12 vertices. All their regions use material 0, so one
  // submesh holds them.
  EXPECT_EQ(shown->submeshes().size(), 1u);
  EXPECT_EQ(Drawn().vertexCount(), 12);
  EXPECT_EQ(Drawn().Vertices()[0].position, Vector3(-0.5f, 0, 0));  // the body, 1 by 2 around (0, 1)
  EXPECT_EQ(Drawn().Vertices()[2].position, Vector3(0.5f, 2, 0));

  // Now the hand lies on material 1, while body and arm stay on material 0, which splits the mesh
  // in two. The second submesh is one quad, two triangles with six indices.
  Bones().SetSkinByName("gloves");
  const Ref<Material> other = MakeRef<Material>("Sprite");
  shown->customMaterials = {{data->atlases[0]->materials[1], other}};
  bench.Step();
  EXPECT_EQ(Drawn().subMeshCount(), 2);
  EXPECT_EQ(Drawn().Triangles(1).size(), 6u);
  EXPECT_EQ(shown->GetComponent<MeshRenderer>()->sharedMaterials[1], other);
  shown->singleSubmesh = true;
  bench.Step();
  EXPECT_EQ(Drawn().subMeshCount(), 1);
}

TEST_F(SkeletonTest, ShapesFollowSeveralBones) {
  const Ref<SkeletonAttachment> skin = data->skins[0]->Find("arm", "arm");
  skin->vertices = {{0, 0, 0, 0}, {0, 0, 1, 1}, {0, 1, 0, 1}};
  // Each weight is a bone's index, a place relative to that bone and a share. The first vertex
  // lies half on the arm at (1, 1) and half on the hand at (2, 1), which gives (1.5, 1). The
  // second has no weights and goes with the bone of its slot. The third names bone 7, though the
  // figure has just three.
  skin->weights = {{{1, 0, 0, 0.5f}, {2, 0, 0, 0.5f}}, {}, {{7, 0, 0, 1}}};
  // The second triangle points at vertex 9 of three and is left out: 6 indices for the body, 3 for
  // this shape and 6 for the hand make 15.
  skin->triangles = {0, 1, 2, 0, 1, 9};
  bench.Step();
  // The body takes vertices 0 to 3, so the arm's shape begins at 4: 4 + 3 + 4 = 11.
  ASSERT_EQ(Drawn().vertexCount(), 11);
  EXPECT_EQ(Drawn().Vertices()[4].position, Vector3(1.5f, 1, 0));  // between arm and hand
  EXPECT_EQ(Drawn().Vertices()[5].position, Vector3(1, 1, 0));
  EXPECT_EQ(Drawn().Triangles().size(), 15u);
}

TEST_F(SkeletonTest, SeparatorsDrawItInParts) {
  const Ptr<SkeletonRenderSeparator> separator = shown->gameObject().AddComponent<SkeletonRenderSeparator>();
  shown->GetComponent<MeshRenderer>()->sortingOrder = 10;
  shown->separatorSlotNames = {"arm"};
  // One renderer for each part: a single separator slot cuts the figure in two.
  separator->AddPartsRenderer();
  separator->AddPartsRenderer();
  separator->onRender = [](const List<SkeletonSubmesh>& parts) {
    for (const SkeletonSubmesh& part : parts) {
      Bench::Note(Format("{0}-{1}{2}", part.startSlot, part.endSlot, part.forceSeparate ? "|" : ""));
    }
  };
  bench.Step();
  // A part ends before its end slot: the body is 0-1, arm and hand are 1-3. The cut falls in front
  // of the separator slot, and the part before it carries the mark.
  EXPECT_EQ(bench.TakeNotes(), "0-1| 1-3");
  const List<Ptr<MeshRenderer>>& parts = separator->partsRenderers;
  // The second part is sorted 5 above the 10 of the figure's own renderer.
  EXPECT_EQ(parts[1]->sortingOrder, 15);
  EXPECT_EQ(parts[0]->GetComponent<MeshFilter>()->sharedMesh->vertexCount(), 4);
  EXPECT_EQ(parts[1]->GetComponent<MeshFilter>()->sharedMesh->vertexCount(), 8);
  // The figure's own renderer is off while the parts draw, or everything would show twice.
  // Disabling the separator swaps them back.
  EXPECT_FALSE(shown->GetComponent<MeshRenderer>()->enabled());
  separator->SetEnabled(false);
  EXPECT_TRUE(shown->GetComponent<MeshRenderer>()->enabled());
  EXPECT_FALSE(parts[0]->enabled());
}

TEST_F(SkeletonTest, DoesAsMuchAsItsModeSays) {
  struct Case {
    SkeletonUpdateMode mode;
    const char* notes;
    float rotation;
  };
  // Time moves by the calls to Advance below, one for each case.
  shown->SetEnabled(false);
  shown->tracks()->eventPassed.Add([](Ref<SkeletonTrackEntry>, SkeletonEvent event) { Bench::Note(event.name); });
  for (const auto& [mode, notes, rotation] : std::initializer_list<Case>{
           {SkeletonUpdateMode::Nothing, "", 0},
           {SkeletonUpdateMode::OnlyAnimationStatus, "", 0},
           {SkeletonUpdateMode::OnlyEventTimelines, "up top", 0},
           {SkeletonUpdateMode::EverythingExceptMesh, "up top", 54},
       }) {
    // Takes away the pose and tracks of the case before. The listener added above stays, as the
    // later cases still write notes.
    shown->ClearState();
    Play("wave");
    shown->updateMode = mode;
    // 0.6 seconds pass both events, at 0 and 0.5, and would turn the arm to 54 degrees. So each
    // row shows whether its mode tells events and whether it poses bones.
    shown->Advance(0.6f);
    EXPECT_EQ(bench.TakeNotes(), notes);
    EXPECT_NEAR(Bones().FindBone("arm")->rotation, rotation, 1e-3f);
  }
}

TEST_F(SkeletonTest, BonesFollowOthersInEachUpdate) {
  // bonesPosed comes after the animation and before the world positions are worked out. The hand
  // hangs one unit to the right of the arm, so it is at (6, 5) in the same step; moved any later,
  // the arm would leave it behind.
  shown->bonesPosed.Add([this] { Bones().FindBone("arm")->MoveTo({5, 5}); });
  shown->bonesUpdated.Add([this] { Bench::Note(Hand() == Vector2(6, 5) ? "follows" : "stays"); });
  bench.Step();
  EXPECT_EQ(bench.TakeNotes(), "follows");
}

}  // namespace
}  // namespace zarn
