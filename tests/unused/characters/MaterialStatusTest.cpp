#include "unused/characters/health/MaterialStatus.h"
#include "engine/core/ComponentType.h"
#include "engine/frame/Frame.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Color;

namespace
{

constexpr Color RED{1.0f, 0.0f, 0.0f, 1.0f};

// Records the green channel of the material's colour as it is rendered.
class ColourRecorder final : public engine::Component
{
public:
	void HandleLateUpdate() override { Seen.push_back(Watched->MainColor().G); }

	std::shared_ptr<engine::Material> Watched;
	std::vector<float> Seen;
};
const engine::Registration<ColourRecorder> COLOUR_RECORDER_REGISTRATION("ColourRecorder");

} // namespace

TEST(MaterialStatus, FlashesWithEveryHitAndKeepsItsColour)
{
	engine::SceneObject& thing = engine::SceneObject::Create("Thing");
	auto& renderer = thing.AddComponent<engine::MeshRenderer>();
	renderer.SetSharedMaterial(std::make_shared<engine::Material>("Lit"));
	renderer.MaterialInstance()->SetMainColor(RED);
	auto& status = thing.AddComponent<MaterialStatus>();
	status.m_RemoveHPSPWhenDamaged = false;
	auto& recorder = thing.AddComponent<ColourRecorder>();
	recorder.Watched = renderer.MaterialInstance();

	status.DoDamage(10.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	for (int frame = 0; frame < 5; ++frame)
	{
		engine::Frame::Run(0.1);
		EXPECT_EQ(renderer.MaterialInstance()->MainColor(), RED);
	}
	// White at the hit, its own red 0.3 seconds later.
	EXPECT_THAT(recorder.Seen, ::testing::Pointwise(::testing::FloatNear(0.01f), {1.0f, 0.333f, 0.0f, 0.0f, 0.0f}));
}
