/*
 * Checks how two kinds of singleton treat the loss of an object: the lazy one is created by asking
 * for it, the soft one by adding its component to an object.
 */
#include "engine/core/ComponentType.h"
#include "unused/core/scene/LazyComponentSingleton.h"
#include "unused/core/scene/SoftSingleton.h"

#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using engine::SceneObject;

namespace
{

class LazyManager final : public Singletons::LazyComponentSingleton<LazyManager>
{
};
class SoftManager final : public SoftSingleton<SoftManager>
{
};
const engine::Registration<LazyManager> LAZY_MANAGER("LazyManager");
const engine::Registration<SoftManager> SOFT_MANAGER("SoftManager");

} // namespace

TEST(LazyComponentSingleton, IsCreatedAgainOnlyInALaterFrame)
{
	LazyManager* manager = LazyManager::Instance();
	ASSERT_NE(manager, nullptr);
	EXPECT_EQ(manager->Holder().Name(), "SingletonHolder_(anonymous namespace).LazyManager");
	EXPECT_EQ(LazyManager::Instance(), manager);
	manager->Holder().Destroy();
	RunFrame();
	// In the frame after the loss, Instance gives null instead of a replacement; one more frame
	// must pass.
	EXPECT_EQ(LazyManager::Instance(), nullptr);
	RunFrame();
	EXPECT_NE(LazyManager::Instance(), nullptr);
}

TEST(SoftSingleton, FirstInstanceStays)
{
	SoftManager& first = SceneObject::Create("A").AddComponent<SoftManager>();
	SceneObject& second = SceneObject::Create("B");
	second.AddComponent<SoftManager>();
	// Removing the later component must not clear the instance that the first one set.
	second.Destroy();
	RunFrame();
	EXPECT_EQ(SoftManager::Instance(), &first);
}
