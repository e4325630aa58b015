/*
 * Swings a blade past two metal boxes and one of flesh, and checks that the callback reports each
 * material once per swing, in the order of contact. The blade's task runs on a component of the
 * sword, while the test turns the sword between frames. The whole swing is done twice to show that
 * the hits of the first don't suppress those of the second.
 */
#include "unused/player/shooters/BladeMovement.h"
#include "engine/core/ComponentType.h"
#include "engine/physics/Collider.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace
{

// The using declaration makes StartTask public, so that the test can run the blade's task on this
// component.
struct Swordsman final : engine::Component
{
	using Component::StartTask;
};
const engine::Registration<Swordsman> SWORDSMAN("Swordsman");

} // namespace

TEST(BladeMovementTest, FastSwingHitsEachSurfaceOnce)
{
	const engine::Template wall = MakeTemplate(
	    "Wall",
	    R"(<Object name="Wall"><SoundParticleMaterial m_Material="Metal"/><BoxCollider Size="0.3 2 0.3"/></Object>)");
	const engine::Template man = MakeTemplate(
	    "Man",
	    R"(<Object name="Man"><SoundParticleMaterial m_Material="Flesh"/><BoxCollider Size="0.3 2 0.3"/></Object>)");
	// Puts the object 1.2 from the origin, where the sword is, in the direction given by the turn
	// in degrees.
	const auto put = [](const engine::Template& inWhat, float inTurn) {
		inWhat.Instantiate(Quaternion::FromEuler(0.0f, inTurn, 0.0f) * Vector3{0.0f, 0.0f, 1.2f}, {});
	};
	put(wall, -20.0f);
	put(wall, 10.0f);
	put(man, 40.0f);
	SceneObject& sword = SceneObject::Create("Sword");
	auto& hand = sword.AddComponent<Swordsman>();
	BladeMovement blade(sword, 1.5f, 0.0f, Math::Axis::Z_Positive, 1);
	std::vector<BladeMovement::Material> cut;
	blade.SetHandleHitCallback([&](BladeMovement&, float inPower, const Vector3&, const BladeMovement::RaycastHit&,
	                               BladeMovement::Material inMaterial, const Quaternion&) {
		EXPECT_EQ(inPower, 2.0f);
		cut.push_back(inMaterial);
	});
	const auto swing = [&] {
		cut.clear();
		// Turned back before the task starts, so that the way from 60 back to -60 degrees isn't
		// part of the second swing.
		sword.SetRotation(Quaternion::FromEuler(0.0f, -60.0f, 0.0f));
		hand.StartTask(blade.HandleBladeMovement(2.0f));
		RunFrame();
		// Passes all of them within two frames.
		sword.SetRotation(Quaternion::FromEuler(0.0f, 0.0f, 0.0f));
		RunFrame();
		sword.SetRotation(Quaternion::FromEuler(0.0f, 60.0f, 0.0f));
		RunFrame();
		// Stopped with a frame to spare, so that the task has ended before the next swing starts
		// another.
		blade.StopBladeMovement();
		RunFrame();
	};
	using Material = BladeMovement::Material;
	for (int i = 0; i < 2; ++i)
	{
		swing();
		// The step from -60 to 0 degrees passes the wall at -20, and the step to 60 passes the
		// wall at 10 and the man at 40. The second wall is metal again, so it adds nothing.
		EXPECT_THAT(cut, testing::ElementsAre(Material::Metal, Material::Flesh));
	}
	// The last hit was on the man, whose centre is at 1.2 * sin(40°), about 0.77. The wall at 10
	// degrees reaches only to about 0.36.
	EXPECT_GT(blade.GetBladeHitTransform()->Position().X, 0.5f);
	blade.Destroy();
}
