#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "unused/characters/health/PartsDismemberment.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST(PartsDismembermentTest, PartsAreBlownOffOnce)
{
	SceneObject& car = *MakeTemplate("Car", R"(<Object name="Car">
		<PartsDismemberment m_Force="500"><m_DismembermentInfos><Item m_Part="Door" m_DestroyAfter="1"/></m_DismembermentInfos></PartsDismemberment>
		<Object name="Door" position="1 0 0"><RigidBody IsKinematic="true"/><BoxCollider enabled="false" Size="0.2 0.2 0.2"/>
			<Object name="Lamp"><Light/></Object></Object>
	</Object>)")
	                        .Instantiate();
	auto& parts = *car.GetComponent<PartsDismemberment>();
	const engine::Ref<SceneObject> door = car.Find("Door");
	RunFrame();
	parts.DoDestruction();
	EXPECT_EQ(door->Parent(), &car) << "no part comes off in the first second";
	RunSeconds(1.1);
	parts.DoDestruction();
	RunSeconds(0.3);
	EXPECT_EQ(door->Parent(), nullptr);
	EXPECT_GT(door->Position().X, 1.2f);
	EXPECT_TRUE(door->GetComponent<engine::Collider>()->IsEnabled());
	EXPECT_FALSE(door->Find("Lamp")->IsActive());
	RunSeconds(1.0);
	EXPECT_FALSE(door);
	parts.DoDestruction();
}
