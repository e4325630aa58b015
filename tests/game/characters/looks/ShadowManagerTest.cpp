#include "game/characters/appearance/ShadowManager.h"
#include "engine/core/ComponentType.h"
#include "engine/render/Camera.h"
#include "engine/render/Projector.h"
#include "engine/render/Renderer.h"
#include "game/presentation/lighting/ShadowRenderer.h"
#include "game/settings/options/VideoSettings.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using Settings::ShadowQuality;
using Settings::VideoSettings;

TEST(ShadowManagerTest, ProjectedShadowsAreOnlyUsedAtLowQuality)
{
	VideoSettings::m_Shadows.SetValue(ShadowQuality::Medium);
	engine::Storage::Write("Shadow.material", R"(<Material Shader="ProjectedShadow"/>)");
	MakeTemplate(
	    "Shadow",
	    R"(<Object name="Shadow" active="false"><PooledSceneObject m_ReturnToPoolAfter="0"/><Projector Material="Shadow"/>
		<ShadowRenderer m_Camera="Eye" m_Projector="."/><Object name="Eye"><Camera/></Object></Object>)");
	const engine::SceneObject& manager =
	    *MakeTemplate("Manager", R"(<Object name="Manager"><ShadowManager m_ProjectorTemplate="Shadow"/></Object>)")
	         .Instantiate();
	engine::SceneObject& body = *MakeTemplate("Body", R"(<Object name="Body"><MeshRenderer/><EnemyInitializer/>
		<ShadowTarget m_TargetTransform="."><m_TartgetRenderers><Item>.</Item></m_TartgetRenderers></ShadowTarget></Object>)")
	                                 .Instantiate();
	RunSeconds(0.5);
	const auto lent = [&] { return manager.GetComponentsInChildren<FX::Shadows::ShadowRenderer>().size(); };
	EXPECT_EQ(lent(), 0u);
	VideoSettings::m_Shadows.SetValue(ShadowQuality::Low);
	EXPECT_EQ(lent(), 1u);
	auto* shadow = manager.GetComponentInChildren<FX::Shadows::ShadowRenderer>();
	shadow->EnableProjector(true);
	EXPECT_FALSE(shadow->GetComponent<engine::Projector>()->IsEnabled()) << "the outline isn't rendered yet";
	shadow->RenderCamera({}, nullptr);
	EXPECT_TRUE(shadow->GetComponent<engine::Projector>()->IsEnabled());
	body.SetActive(false);
	EXPECT_EQ(lent(), 0u);
	body.SetActive(true);
	EXPECT_EQ(lent(), 1u);
	VideoSettings::m_Shadows.SetValue(ShadowQuality::High);
	EXPECT_EQ(lent(), 0u);
}
