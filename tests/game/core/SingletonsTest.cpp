#include "game/core/scene/ComponentSingleton.h"
#include "game/core/scene/Singleton.h"

#include "engine/core/ComponentType.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using engine::SceneObject;

namespace
{

class Manager final : public Singletons::ComponentSingleton<Manager>
{
};
class MenuManager final : public Singleton<MenuManager>
{
};
// Requests the manager before that one is created.
class EarlyBird final : public engine::Component
{
public:
	void HandleCreated() override { Found = MenuManager::Instance(); }

	engine::Ref<MenuManager> Found;
};

const engine::Registration<Manager> MANAGER("Manager");
const engine::Registration<MenuManager> MENU_MANAGER("MenuManager");
const engine::Registration<EarlyBird> EARLY_BIRD("EarlyBird");

} // namespace

TEST(ComponentSingleton, LatestInstanceCountsAndAnyDestructionClearsIt)
{
	EXPECT_EQ(Manager::Instance(), nullptr);
	SceneObject& first = SceneObject::Create("A");
	first.AddComponent<Manager>();
	Manager& second = SceneObject::Create("B").AddComponent<Manager>();
	EXPECT_EQ(Manager::Instance(), &second);
	first.Destroy();
	RunFrame();
	EXPECT_EQ(Manager::Instance(), nullptr);
}

TEST(Singleton, IsFoundInTheSceneOrCreatedPersistently)
{
	MenuManager& placed = SceneObject::Create("Menu").AddComponent<MenuManager>();
	EXPECT_EQ(MenuManager::Instance(), &placed);
	placed.Holder().Destroy();
	RunFrame();
	const engine::Ref<MenuManager> made = MenuManager::Instance();
	ASSERT_TRUE(made);
	engine::Ref<SceneObject> second = SceneObject::Create("Second");
	second->AddComponent<MenuManager>();
	RunFrame();
	EXPECT_FALSE(second) << "a duplicate destroys its object";
	EXPECT_EQ(MenuManager::Instance(), made.Get());
}

TEST(Singleton, InstanceFoundBeforeItsCreationStays)
{
	SceneObject& root = SceneObject::Create("Root");
	root.SetActive(false);
	EarlyBird& bird = root.AddComponent<EarlyBird>();
	MenuManager& manager = root.AddComponent<MenuManager>();
	root.SetActive(true);
	RunFrame();
	EXPECT_EQ(bird.Found, &manager);
	EXPECT_EQ(MenuManager::Instance(), &manager);
}
