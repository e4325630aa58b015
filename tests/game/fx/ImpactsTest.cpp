#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/net/Hitbox.h"
#include "game/core/pools/PooledAudioSource.h"
#include "game/core/pools/PooledParticle.h"
#include "game/core/pools/PooledSceneObject.h"
#include "game/fx/impacts/DecalSystemManager.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/fx/impacts/SoundParticleMaterial.h"

#include "tests/support/AllocationCount.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>

#include <set>

using DestructionDefs::DamageType;
using ImpactSurface = SoundParticleTable::Material;

namespace
{

constexpr const char* PUFF = R"(<Object name="Puff"><PooledParticle m_RootParticle="Root"/>
	<Object name="Root" active="false"><ParticleSystem Duration="1" IsLooping="false"/></Object></Object>)";
constexpr const char* TABLE = R"(<Table><m_Items>
	<Item m_Material="Wood"><m_DefaultParticleAndSound><m_Particles><Item>Puff</Item></m_Particles></m_DefaultParticleAndSound>
		<m_ParticleAndSound><Item m_DamageType="Knife"><m_Particles><Item>Puff</Item></m_Particles></Item></m_ParticleAndSound></Item></m_Items></Table>)";

class ImpactsTest : public ::testing::Test
{
protected:
	ImpactsTest()
	{
		engine::Storage::Write("Test.impacts", TABLE);
		MakeTemplate("Puff", PUFF);
		MakeTemplate("Manager", R"(<Object name="Manager"><SoundParticleManager m_Table="Test"/></Object>)")
		    .Instantiate();
		RunFrame();
		RunFrame();
	}

	static bool Shows(ImpactSurface inMaterial, DamageType inType, float inX, float inFactor = 1.0f)
	{
		const auto made =
		    SoundParticleManager::CreateSoundAndParticle(inMaterial, inType, {inX, 0, 0}, {}, nullptr, inFactor);
		return made && made->m_Particle != nullptr;
	}
};

} // namespace

TEST_F(ImpactsTest, RecentEffectSuppressesOthersCloseBy)
{
	EXPECT_TRUE(Shows(ImpactSurface::Wood, DamageType::ShotBig, 0.0f));
	EXPECT_FALSE(Shows(ImpactSurface::Wood, DamageType::ShotSmall, 2.0f)) << "both damage types use the default effect";
	EXPECT_TRUE(Shows(ImpactSurface::Wood, DamageType::Knife, 0.0f)) << "knives have an effect of their own";
	EXPECT_TRUE(Shows(ImpactSurface::Wood, DamageType::ShotBig, 2.01f));
	EXPECT_TRUE(Shows(ImpactSurface::Wood, DamageType::ShotBig, 0.1f, 0.0f))
	    << "another position, without a minimum distance";
	EXPECT_FALSE(Shows(ImpactSurface::Metal, DamageType::ShotBig, 90.0f)) << "there is no effect for it";
	RunSeconds(0.3);
	EXPECT_TRUE(Shows(ImpactSurface::Wood, DamageType::ShotBig, 0.0f)) << "the old effect is no longer recent";
}

TEST_F(ImpactsTest, EffectOnADeactivatedObjectReturnsToItsPool)
{
	engine::SceneObject& stump = engine::SceneObject::Create("Stump");
	const auto made =
	    SoundParticleManager::CreateSoundAndParticle(ImpactSurface::Wood, DamageType::Script, {}, {}, &stump);
	const engine::Ref<PooledParticle> effect = made->m_Particle;
	EXPECT_EQ(effect->Holder().Parent(), &stump);
	stump.SetActive(false);
	RunSeconds(10.1);
	ASSERT_TRUE(effect);
	EXPECT_EQ(effect->Holder().Parent(), &SoundParticleManager::Instance()->Holder());
	EXPECT_FALSE(effect->IsActivated());
}

TEST_F(ImpactsTest, WarmPoolsDoNotAllocate)
{
	const auto fight = [](int inShots) {
		const std::size_t before = AllocationCount();
		for (int frame = 0; frame < 80; ++frame)
		{
			if (frame < inShots)
			{
				Shows(ImpactSurface::Wood, DamageType::ShotBig, static_cast<float>(frame) * 3.0f);
			}
			RunFrame();
		}
		return AllocationCount() - before;
	};
	fight(40);
	fight(40);
	// Compared with idle frames, because those allocate a little as well.
	EXPECT_LE(fight(40), fight(0));
}

TEST(ImpactSoundTest, ReturnsFromTheObjectThatItWasAttachedTo)
{
	engine::Template::Load("Effects/Match").Instantiate();
	RunSeconds(0.5);
	engine::SceneObject& limb = engine::SceneObject::Create("Limb");
	const auto made =
	    SoundParticleManager::CreateSoundAndParticle(ImpactSurface::Wood, DamageType::ShotBig, {}, {}, &limb);
	ASSERT_TRUE(made && made->m_Sound != nullptr);
	const engine::Ref<PooledAudioSource> sound = *made->m_Sound;
	EXPECT_EQ(sound->Holder().Parent(), &limb);
	// A sound returns to its pool after playing. Otherwise it would be deactivated with the limb, and a later hit would
	// be silent.
	RunSeconds(3.0);
	EXPECT_EQ(sound->Holder().Parent(), &SoundParticleManager::Instance()->Holder());
	engine::Scenes::Clear();
}

TEST(DecalSystemTest, OneDecalPerSpot)
{
	MakeTemplate("Hole", R"(<Object name="Hole" active="false"><PooledSceneObject m_ReturnToPoolAfter="1"/></Object>)");
	MakeTemplate("Holes", R"(<Object name="Holes"><DecalSystemManager><m_Decals>
		<Item m_Material="Wood"><m_DecalTemplates><Item>Hole</Item></m_DecalTemplates></Item>
		<Item m_Material="Metal"><m_DecalTemplates><Item>Hole</Item></m_DecalTemplates></Item></m_Decals></DecalSystemManager></Object>)")
	    .Instantiate();
	RunSeconds(0.5);
	const auto count = [] {
		int holes = 0;
		for (const engine::SceneObject* hole : engine::FindObject("Decal_Container")->Children())
		{
			holes += hole->IsActive() ? 1 : 0;
		}
		return holes;
	};
	DecalSystemManager::CreateDecal(ImpactSurface::Wood, {}, {});
	DecalSystemManager::CreateDecal(ImpactSurface::Wood, {0.05f, 0, 0}, {});
	EXPECT_EQ(count(), 1);
	DecalSystemManager::CreateDecal(ImpactSurface::Metal, {0.05f, 0, 0}, {});
	DecalSystemManager::CreateDecal(ImpactSurface::Glass, {5, 0, 0}, {});
	EXPECT_EQ(count(), 2);
	RunSeconds(1.1);
	EXPECT_EQ(count(), 0);
	DecalSystemManager::CreateDecal(ImpactSurface::Wood, {0.05f, 0, 0}, {});
	EXPECT_EQ(count(), 1);
}

// Bullets may ricochet off surfaces like stone.
TEST(BodySurfaceTest, AllHitboxesOfPlayersHaveTheArmourSurface)
{
	const engine::SceneObject& player = *engine::Template::Load("Players/Server").Instantiate();
	const std::vector<engine::Hitbox*> boxes = player.GetComponentsInChildren<engine::Hitbox>(true);
	EXPECT_GE(boxes.size(), 4u);
	for (const engine::Hitbox* box : boxes)
	{
		const auto* surface = box->GetComponent<SoundParticleMaterial>();
		ASSERT_NE(surface, nullptr) << box->Holder().Name();
		EXPECT_EQ(surface->GetMaterial(), ImpactSurface::Mechanical);
	}
}

TEST(PlayRandomClipTest, PlaysARandomClipWheneverItIsActivated)
{
	engine::SceneObject& sparks = *engine::Template::Load("Effects/ArcSparks").Instantiate();
	const auto* source = sparks.GetComponent<engine::AudioSource>();
	std::set<std::string> heard;
	for (int i = 0; i < 40; ++i)
	{
		EXPECT_TRUE(source->IsPlaying());
		heard.insert(source->Clip()->Name());
		sparks.SetActive(false);
		RunFrame();
		sparks.SetActive(true);
	}
	EXPECT_EQ(heard.size(), 3u);
}
