#include "engine/core/ComponentType.h"
#include "engine/render/Light.h"
#include "game/weapons/bullets/Bullet.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

using engine::SceneObject;

TEST(ProjectileEffectsTest, LightFadesAfterTheLastHitOnly)
{
	SceneObject& shot =
	    *MakeTemplate("Shot", R"(<Object name="Shot"><Bullet/><TurnLightAfterHit m_TargetLight="Glow" m_Duration="1"/>
		<Object name="Glow"><Light Intensity="2"/></Object></Object>)")
	         .Instantiate();
	auto* bullet = shot.GetComponent<Bullet>();
	bullet->SetIsPoolManaged(true); // as for a bullet in flight
	const auto* light = shot.GetComponentInChildren<engine::Light>(true);
	bullet->OnBulletHit(*bullet, nullptr, false);
	RunSeconds(0.5);
	EXPECT_NEAR(light->Intensity(), 1.0f, 0.1f);
	bullet->OnBulletHit(*bullet, nullptr, false);
	RunSeconds(0.7);
	EXPECT_TRUE(light->Holder().IsActive()) << "the earlier fade is cancelled";
	RunSeconds(0.5);
	EXPECT_FALSE(light->Holder().IsActive());
}
