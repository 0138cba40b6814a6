/*
 * Checks what keeps an asset loaded outside the manager: references, components, image adapters
 * and a pool of objects. Most tests load something through one of these, collect, see that it is
 * still there, then end the holder and collect again to see it gone. The first collection after
 * Start clears the way, so that what remains later is due to the holder under test.
 */
#include "framework/asset/asset_reference.h"

#include <gtest/gtest.h>

#include "engine/gfx/png.h"
#include "engine/ui/graphics/image.h"
#include "framework/asset/asset_adapters.h"
#include "framework/asset/assets.h"
#include "framework/asset/auto_release_asset.h"
#include "framework/utility/game_object_pool.h"

namespace zarn::Moxa::Asset {
namespace {

using Reference = GUIDReferenceOf<TextAsset>;

TEST_F(Assets, AreHeldByReferencesToTheirNames) {
  Write("note", "Text", "do re mi");
  manifest.Add(Guid::OfPath("note"), "note");
  Start();
  manager->CollectAssets();
  Reference reference;
  EXPECT_FALSE(reference.Asset()) << "it names nothing";
  reference.ReadJson("Note");
  const Ptr<TextAsset> note = Wait(reference.LoadAsync());
  ASSERT_TRUE(note);
  EXPECT_EQ(reference.Asset(), note);
  {
    // A copy counts as a holder of its own. Emptying the original must not release the asset for
    // both, and the end of this block releases the last hold.
    Reference copy = reference;
    reference = {};
    manager->CollectAssets();
    EXPECT_TRUE(note) << "the copy holds it";
  }
  manager->CollectAssets();
  EXPECT_FALSE(note);

  reference.ReadJson("note");
  const Ptr<TextAsset> again = reference.Load();
  // Releasing drops the asset but not the name, so the same reference can load again.
  reference.ReleaseRef();
  manager->CollectAssets();
  EXPECT_FALSE(again);
  EXPECT_TRUE(reference.Load()) << "it can be used again";
  reference.ReleaseRef();
  reference.ReadJson("nowhere");
  EXPECT_FALSE(reference.Load());
}

TEST_F(Assets, EndWithTheComponentThatLoadedThem) {
  Write("note", "Text", "do re mi");
  Start();
  manager->CollectAssets();
  using Ex = DelegatedBehaviourAssetEx;
  const auto owner = GameObject::Create()->AddComponent<Core::DelegatedBehaviour>();
  int calls = 0;
  const Delegate<void(Ptr<TextAsset>)> count = [&](Ptr<TextAsset>) { ++calls; };
  // Of the three loads through the owner two pass the callback, and the one through the other
  // component makes 3 calls. A component that asks again gets the asset it already holds.
  const Ptr<TextAsset> note = Ex::Load<TextAsset>(*owner, "note", "", count);
  EXPECT_EQ(Ex::Load<TextAsset>(*owner, "note", "", nullptr), note);
  EXPECT_EQ(Wait(Ex::LoadAsync<TextAsset>(*owner, "note", "", count)), note) << "it holds that one already";
  const auto other = GameObject::Create()->AddComponent<Core::DelegatedBehaviour>();
  EXPECT_EQ(Wait(Ex::LoadAsync<TextAsset>(*other, "note", "", count)), note);
  EXPECT_EQ(calls, 3);
  NamedObject::DestroyImmediate(other);
  // A failed synchronous load still calls back, with null, and makes it 4. The asynchronous one
  // below doesn't, so the count stays.
  EXPECT_FALSE(Ex::Load<TextAsset>(*owner, "nowhere", "", count));
  EXPECT_EQ(calls, 4);
  EXPECT_FALSE(
      Wait(Ex::LoadAsync<TextAsset>(*GameObject::Create()->AddComponent<Core::DelegatedBehaviour>(), "nowhere", "", count)));
  EXPECT_EQ(calls, 4);
  manager->CollectAssets();
  EXPECT_TRUE(note);
  // The other component is gone already, so this was the last holder.
  NamedObject::DestroyImmediate(owner);
  manager->CollectAssets();
  EXPECT_FALSE(note);
  bench.TakeErrors();
}

TEST_F(Assets, AreShownByImagesAsLongAsTheseLive) {
  Write("art/sign", "Data", R"({"$type": "Sprite"})");
  Start();
  manager->CollectAssets();
  // An empty name takes the bundle's main asset, and "SIGN" finds the same one by name in any
  // case.
  for (const char* name : {"", "SIGN"}) {
    const Ptr<GameObject> shown =
        Bench::Make("{components: [{$type: 'Image'}, {$type: 'AssetImageAdapter', m_refPath: 'Art/Sign'}]}");
    const auto adapter = shown->GetComponent<AssetImporters::AssetImageAdapter>();
    adapter->AssetName = name;
    MainLoop::Step(0.1);
    const Ptr<Sprite> sprite = shown->GetComponent<Image>()->sprite();
    EXPECT_TRUE(sprite) << name;
    manager->CollectAssets();
    EXPECT_TRUE(sprite) << name;
    NamedObject::DestroyImmediate(shown);
    manager->CollectAssets();
    EXPECT_FALSE(sprite) << name;
  }
}

TEST_F(Assets, AreShownByRawImagesToo) {
  // Six pixels in rows of 3 make a picture of 3 by 2, the size that m_autoResize is to give the
  // image below.
  Write("art/wall", "Texture", EncodePng(std::vector<Color32>(6, {255, 0, 0, 255}), 3));
  Start();
  manager->CollectAssets();
  const auto show = [](const char* members) {
    const Ptr<GameObject> shown = Bench::Make(
        "{transform: {$type: 'RectTransform'}, components: [{$type: 'RawImage'}, {$type: 'AssetRawImageAdapter', " +
        std::string(members) + "}]}");
    return shown->GetComponent<RawImage>();
  };
  const Ptr<RawImage> fitted = show("m_refPath: 'Art/Wall', m_autoResize: true"),
                      ignored = show("m_refPath: 'Art/Wall', m_ignore: true"),
                      missing = show("m_refPath: 'Art/Gone', m_autoResize: true"), filled = show("m_refPath: 'Art/Wall'");
  // Set before the first step, so the adapter finds an image that already shows something and has
  // to leave it alone.
  filled->SetTexture(Texture2D::BlackTexture());
  MainLoop::Step(0.1);
  const Ptr<Texture> texture = fitted->texture();
  ASSERT_TRUE(texture);
  EXPECT_EQ(fitted->rectTransform().sizeDelta(), Vector2(3, 2));
  EXPECT_FALSE(ignored->texture() || missing->texture());
  EXPECT_EQ(filled->texture(), Texture2D::BlackTexture());
  // Sanitize takes the loaded texture out of the image again, though the adapter is still there.
  fitted->GetComponent<AssetImporters::AssetRawImageAdapter>()->Sanitize();
  EXPECT_FALSE(fitted->texture());
  NamedObject::DestroyImmediate(&fitted->gameObject());
  manager->CollectAssets();
  EXPECT_FALSE(texture);
}

TEST_F(Assets, PoolsKeepWhatIsNotNeeded) {
  Write("item", "Template", "{}");
  Start();
  const auto pool = GameObject::Create("Pool")->AddComponent<GameObjectPool>();
  pool->m_cacheRoot = &GameObject::Create("Cache")->transform();
  const auto a = pool->Get("item"), b = pool->Get("item");
  EXPECT_NE(a.Get(), b.Get());
  pool->Release(a);
  pool->Release(b);
  // The second release must be refused with an error. Otherwise b would lie in the pool twice and
  // could be handed to two users.
  pool->Release(b);
  EXPECT_NE(bench.TakeErrors().find("released already"), std::string::npos);
  // What was released last is handed out first, so a stays behind under the cache root.
  EXPECT_EQ(pool->Get("item"), b);
  EXPECT_EQ(a->transform().parent(), pool->m_cacheRoot);
  NamedObject::DestroyImmediate(a);
  const auto c = pool->Get("item");
  EXPECT_TRUE(c) << "what was destroyed meanwhile is left out";

  const auto original = GameObject::Create("Row"), list = GameObject::Create("List");
  // Objects can serve as originals as well as paths, and the copy keeps the plain name. The
  // stranger was not made by the pool.
  const auto row = pool->Get(original), stranger = GameObject::Create("Other", &list->transform());
  EXPECT_EQ(row->name(), "Row");
  row->transform().SetParent(&list->transform());
  c->transform().SetParent(&list->transform());
  // Children from the pool go back into it, which is why row comes out again below, while the
  // stranger is destroyed.
  GameObjectPool::ClearChildren(list, true);
  EXPECT_FALSE(stranger);
  EXPECT_EQ(pool->Get(original), row);

  // Row is in use at this moment, so it survives but no longer belongs to the pool. c lay in the
  // cache and is gone after the next step.
  pool->ReleaseCache();
  EXPECT_TRUE(row);
  EXPECT_FALSE(pool->IsFromPool(row));
  MainLoop::Step(0.1);
  EXPECT_FALSE(c);
  EXPECT_FALSE(pool->Get("nowhere"));
  bench.TakeErrors();
}

}  // namespace
}  // namespace zarn::Moxa::Asset
