#include "game/core/pools/PooledAudioSource.h"
#include "game/core/pools/PooledParticle.h"
#include "game/core/pools/PooledRigidbody.h"
#include "game/core/pools/PooledSceneObject.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/PseudoObjectLinker.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/ParticleSystem.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

using engine::SceneObject;
using engine::Template;
using engine::Vector3;
using ::testing::ElementsAre;

namespace
{

class Owner final : public engine::Component
{
};
const engine::Registration<Owner> OWNER("PoolOwner");

Template Decal()
{
	return MakeTemplate("Decal", R"(<Object name="Decal" scale="2 2 2"><PooledSceneObject/></Object>)");
}

} // namespace

TEST(Pool, StoresReturnTheirItemsInTheOrderOfTheMode)
{
	const std::pair<AccessMode, const char*> cases[] = {
	    {AccessMode::FIFO, "ABCA"}, {AccessMode::LIFO, "CBAA"}, {AccessMode::Circular, "ABCA"}};
	for (const auto& [mode, order] : cases)
	{
		const std::unique_ptr<IItemStore> store = IItemStore::Create(mode, 1);
		std::vector<PooledSceneObject*> items;
		for (const char* name : {"A", "B", "C"})
		{
			items.push_back(&SceneObject::Create(name).AddComponent<PooledSceneObject>());
			store->Store(*items.back());
		}
		std::string fetched;
		for (int i = 0; i < 3; ++i)
		{
			fetched += store->Fetch()->Holder().Name();
		}
		EXPECT_EQ(store->Count(), 0);
		store->Store(*items[0]);
		fetched += store->Fetch()->Holder().Name();
		EXPECT_EQ(fetched, order);
	}
	EXPECT_THROW(CircularStore(1).Fetch(), std::logic_error);
	EXPECT_THROW(Pool(
	                 0, [] { return nullptr; }, LoadingMode::Lazy, AccessMode::FIFO),
	             std::out_of_range);
	EXPECT_THROW(Pool(1, nullptr, LoadingMode::Lazy, AccessMode::FIFO), std::invalid_argument);
}

TEST(SceneObjectPool, PoolWithAnOwnerFillsOverSeveralFrames)
{
	Owner& owner = SceneObject::Create("Owner").AddComponent<Owner>();
	SceneObject& container = SceneObject::Create("Container");
	const auto pool = SceneObjectPool<PooledSceneObject>::CreatePool(4, {Decal()}, &container, &owner);
	std::vector<int> counts;
	for (int i = 0; i < 9; ++i)
	{
		RunFrame();
		counts.push_back(pool->Count());
	}
	EXPECT_THAT(counts, ElementsAre(1, 1, 2, 2, 3, 3, 4, 4, 4));
	for (const SceneObject* child : container.Children())
	{
		EXPECT_FALSE(child->IsActiveSelf()) << "hidden until it is acquired";
	}
}

TEST(SceneObjectPool, GrowsOnDemandAndAcceptsEachItemOnce)
{
	SceneObject& container = SceneObject::Create("Container");
	container.SetPosition({5, 0, 0});
	int made = 0;
	const auto pool = SceneObjectPool<PooledSceneObject>::CreatePool(3, {Decal()}, &container, nullptr,
	                                                                 [&](PooledSceneObject&) { ++made; });
	EXPECT_EQ(made, 3);
	RunFrame();
	std::vector<PooledSceneObject*> items;
	for (int i = 0; i < 4; ++i)
	{
		items.push_back(pool->Acquire());
		items.back()->Activate();
	}
	EXPECT_EQ(made, 4);
	EXPECT_EQ(items[3]->Holder().Position(), container.Position());
	EXPECT_EQ(items[3]->Holder().LocalScale(), (Vector3{2, 2, 2}));
	for (PooledSceneObject* item : items)
	{
		pool->Release(*item);
		pool->Release(*item);
		EXPECT_FALSE(item->IsActivated());
	}
	EXPECT_EQ(pool->Count(), 4);

	PooledSceneObject* out = pool->Acquire({1, 2, 3}, {});
	EXPECT_EQ(out, items[3]);
	EXPECT_EQ(out->Holder().Position(), (Vector3{1, 2, 3}));
	const engine::Ref<SceneObject> outObject = out->Holder();
	out->Holder().SetParent(nullptr);
	pool->DestroyPool();
	RunFrame();
	EXPECT_EQ(pool->Acquire(), nullptr);
	EXPECT_TRUE(outObject);
	pool->Release(*out);
	RunFrame();
	EXPECT_FALSE(outObject);
}

TEST(SceneObjectPool, ItemAcquiredAgainDuringItsReleaseIsNotStored)
{
	const auto pool = SceneObjectPool<PooledSceneObject>::CreatePool(1, {Decal()});
	PooledSceneObject* item = pool->Acquire();
	item->Activate();
	item->OnDeactivated.Add([&](PooledComponentBase&) { EXPECT_EQ(pool->Acquire(), item); });
	pool->Release(*item);
	EXPECT_EQ(pool->Count(), 0);
}

TEST(SceneObjectPool, InvalidTemplateIsLoggedOnce)
{
	const LogLines log;
	const auto pool =
	    SceneObjectPool<PooledSceneObject>::CreatePool(3, {MakeTemplate("Plain", R"(<Object name="Plain"/>)")});
	EXPECT_EQ(pool->Acquire(), nullptr);
	EXPECT_EQ(pool->Acquire(), nullptr);
	EXPECT_THAT(log.All(), ElementsAre("Cant find correct pooled component on the object! Plain"));
}

TEST(SceneObjectPool, PositionLimitRefusesItemsCloseToOthers)
{
	const auto pool = SceneObjectPoolWithActiveList<PooledSceneObject>::CreatePool(2, {Decal()});
	PooledSceneObject* first = pool->Acquire({1, 0, 0}, {});
	first->Activate();
	const auto putUp = [](PooledSceneObject&) { return true; };
	EXPECT_EQ(pool->AcquireWithPositionLimit({1.5f, 0, 0}, 0.5f), nullptr);
	PooledSceneObject* second = pool->AcquireWithPositionLimit({1.5f, 0, 0}, 0.5f, putUp);
	EXPECT_NE(second, nullptr);
	pool->Release(*second);
	EXPECT_NE(pool->AcquireWithPositionLimit({1.6f, 0, 0}, 0.5f), nullptr);
	first->Deactivate(false);
	EXPECT_NE(pool->AcquireWithPositionLimit({1, 0, 0}, 0.5f), nullptr) << "the first item is out of sight";
}

TEST(PooledComponent, ReturnsAfterItsTimeUnlessReused)
{
	const auto pool = SceneObjectPool<PooledSceneObject>::CreatePool(1, {Decal()});
	RunFrame();
	PooledSceneObject* item = pool->Acquire();
	std::vector<std::string> events;
	item->OnActivated.Add([&](PooledComponentBase&) { events.push_back("on"); });
	item->OnDeactivated.Add([&](PooledComponentBase&) { events.push_back("off"); });
	item->Activate();
	item->Activate();
	RunSeconds(2.0);
	pool->Release(*item);
	EXPECT_EQ(pool->Acquire(), item);
	item->Activate();
	RunSeconds(2.9);
	EXPECT_TRUE(item->IsActivated()) << "the timer restarts with each activation";
	RunSeconds(0.1);
	EXPECT_FALSE(item->Holder().IsActiveSelf());
	EXPECT_EQ(pool->Count(), 1);
	EXPECT_THAT(events, ElementsAre("on", "off", "on", "off"));
	item = pool->Acquire();
	item->Activate();
	item->Deactivate(false);
	EXPECT_EQ(pool->Count(), 0);
}

TEST(PooledParticle, ReturnsWhenItHasFinishedPlaying)
{
	const Template sparks = MakeTemplate("Sparks", R"(<Object name="Sparks">
		<PooledParticle m_RootParticle="Root"/>
		<Object name="Root"><ParticleSystem Duration="2" IsLooping="false"/></Object></Object>)");
	const auto pool = SceneObjectPool<PooledParticle>::CreatePool(1, {sparks});
	RunFrame();
	PooledParticle* effect = pool->Acquire();
	EXPECT_FALSE(effect->ParticleSystem()->IsPlaying());
	effect->Activate();
	RunSeconds(2.1);
	EXPECT_TRUE(effect->IsActivated());
	RunSeconds(0.1);
	EXPECT_FALSE(effect->IsActivated());
	EXPECT_EQ(pool->Count(), 1);

	effect->ParticleSystem()->SetLooping(true);
	effect = pool->Acquire();
	effect->Activate();
	RunSeconds(10.0);
	EXPECT_TRUE(effect->IsActivated());
	effect->DeactivateAfterFinishedPlaying();
	RunSeconds(1.9);
	EXPECT_TRUE(effect->IsActivated());
	RunSeconds(0.1);
	EXPECT_FALSE(effect->IsActivated());
}

TEST(PooledAudioSource, ReturnsWhenItsClipHasEnded)
{
	// One silent second.
	const char header[] = "RIFF\x0C\x04\0\0WAVEfmt \x10\0\0\0\1\0\1\0\xE8\3\0\0\xE8\3\0\0\1\0\x08\0data\xE8\3\0\0";
	engine::Storage::Write("Silence.wav", std::string(header, sizeof(header) - 1) + std::string(1000, '\x80'));
	const Template sound = MakeTemplate("Sound", R"(<Object name="Sound">
		<AudioSource PlaysOnWake="false"/><PooledAudioSource m_AudioSource="."/></Object>)");
	const auto pool = SceneObjectPool<PooledAudioSource>::CreatePool(1, {sound});
	RunFrame();
	PooledAudioSource* item = pool->Acquire();
	item->Activate();
	EXPECT_FALSE(item->IsActivated()) << "it has no clip yet";
	item->m_AudioSource->SetClip(engine::AudioClip::LoadResource("Silence"));
	item->Activate();
	EXPECT_TRUE(item->m_AudioSource->IsPlaying());
	RunSeconds(1.0);
	EXPECT_TRUE(item->IsActivated());
	RunSeconds(0.1);
	EXPECT_FALSE(item->IsActivated());
	EXPECT_EQ(pool->Count(), 1);
}

TEST(PooledRigidbody, IsThrownInTheDirectionOfItsRotation)
{
	const Template casing = MakeTemplate("Casing", R"(<Object name="Casing" active="false">
		<RigidBody UsesGravity="false"/><PooledRigidbody/></Object>)");
	const auto pool = SceneObjectPool<PooledRigidbody>::CreatePool(1, {casing});
	PooledRigidbody* item = pool->Acquire({}, engine::Quaternion::FromEuler(0, 0, 90));
	item->Activate();
	EXPECT_EQ(item->Rigidbody()->Velocity(), (Vector3{-1, 0, 0}));
	RunFrame();
	RunFrame();
	EXPECT_TRUE(item->IsActivated()) << "just thrown, so it must not return";
	EXPECT_NEAR(item->Holder().Position().X, -2.0f * static_cast<float>(engine::Time::SERVER_FRAME), 0.01f);
	RunSeconds(3.0);
	EXPECT_EQ(pool->Count(), 1);
}

TEST(PseudoObjectLinker, FollowsUntilItIsDisabled)
{
	SceneObject& car = SceneObject::Create("Car");
	SceneObject& smoke = SceneObject::Create("Smoke");
	smoke.SetPosition({0, 0, -1});
	PseudoObjectLinker& linker = smoke.AddComponent<PseudoObjectLinker>();
	linker.LinkToObject(&car);
	car.SetPose({10, 0, 0}, engine::Quaternion::FromEuler(0, 90, 0));
	RunFrame();
	EXPECT_LT(Distance(smoke.Position(), {9, 0, 0}), 1e-5f);
	EXPECT_NEAR(smoke.Euler().Y, 90.0f, 1e-3f);
	linker.SetEnabled(false);
	linker.SetEnabled(true);
	car.SetPosition({});
	RunFrame();
	EXPECT_LT(Distance(smoke.Position(), {9, 0, 0}), 1e-5f);
}
