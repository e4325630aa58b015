/*
 * Drives pooled components through a real pool: each test builds a template from inline text, gets
 * an item from a pool of one, and compares the enabled state of its parts after releasing,
 * activating and deactivating. The delayed variant needs simulated time, so its test advances
 * frames by seconds between the calls.
 */
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "game/core/pools/SceneObjectPool.h"
#include "unused/core/pools/PooledSceneComponent.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Template;
using ::testing::ElementsAre;

namespace
{

// Records the calls of the hook, so that the test can tell one late appearance from two.
class LateVisual final : public PooledSceneComponentDelayed
{
public:
	static void Describe(engine::TypeDescription& outType) { PooledSceneComponentDelayed::Describe(outType); }

	std::vector<int> m_Shown;

protected:
	engine::Task OnVisualEnabled(int inTaskID) override
	{
		m_Shown.push_back(inTaskID);
		co_return;
	}
};
const engine::Registration<LateVisual> LATE_VISUAL("LateVisual");

} // namespace

TEST(PooledSceneComponent, TogglesTheListedComponents)
{
	// The lamp has two lights, but only the one in Bulb is listed. The root's own light shows that
	// unlisted parts are left alone.
	const Template lamp = MakeTemplate("Lamp", R"(<Object name="Lamp">
		<PooledSceneComponent m_HandleWholeSceneObject="false" m_HandleRenderer="true" m_HandleRigidbody="true">
			<m_HandleComponents><Item Object="Bulb" Component="Light"/></m_HandleComponents>
			<m_HandleCollisions><Item>.</Item></m_HandleCollisions>
		</PooledSceneComponent>
		<MeshRenderer/><BoxCollider/><RigidBody/><Light/>
		<Object name="Bulb"><Light/></Object></Object>)");
	const auto pool = SceneObjectPool<PooledSceneComponent>::CreatePool(1, {lamp});
	PooledSceneComponent* item = pool->Acquire();
	const SceneObject& object = item->Holder();
	// The last two entries stay true in each check below: the root's light is not listed, and
	// m_HandleWholeSceneObject is false, so the object itself remains active.
	const auto switches = [&] {
		return std::vector<bool>{object.GetComponent<engine::MeshRenderer>()->IsEnabled(),
		                         object.GetComponent<engine::BoxCollider>()->IsEnabled(),
		                         !object.GetComponent<engine::RigidBody>()->IsKinematic(),
		                         object.Find("Bulb")->GetComponent<engine::Light>()->IsEnabled(),
		                         object.GetComponent<engine::Light>()->IsEnabled(),
		                         object.IsActive()};
	};
	pool->Release(*item);
	RunFrame();
	EXPECT_THAT(switches(), ElementsAre(false, false, false, false, true, true));
	// The pool has one item, so this hands out the one released above, and the references taken
	// earlier still fit.
	pool->Acquire()->Activate();
	EXPECT_THAT(switches(), ElementsAre(true, true, true, true, true, true));
	item->Deactivate(true);
	EXPECT_THAT(switches(), ElementsAre(false, false, false, false, true, true));
	EXPECT_EQ(pool->Count(), 1);
}

TEST(PooledSceneComponentDelayed, ShowsItselfAfterTheDelayUnlessReleased)
{
	const Template late = MakeTemplate("Late", R"(<Object name="Late">
		<LateVisual m_HandleRenderer="true" m_EnableVisualAfter="1"/><MeshRenderer/></Object>)");
	const auto pool = SceneObjectPool<LateVisual>::CreatePool(1, {late});
	RunFrame();
	LateVisual* item = pool->Acquire();
	const engine::Component* renderer = item->GetComponent<engine::MeshRenderer>();
	item->Activate();
	RunSeconds(0.5);
	item->Deactivate(false);
	item->Activate();
	// 1.4 s have passed since the first activation but only 0.9 s since the second. The renderer
	// would be on by now if Deactivate had not cancelled the first delay.
	RunSeconds(0.9);
	EXPECT_FALSE(renderer->IsEnabled());
	RunSeconds(0.1);
	EXPECT_TRUE(renderer->IsEnabled());
	EXPECT_EQ(item->m_Shown.size(), 1u);
}
