// Cost of animators on a server, which has 666 us of CPU time per frame for eight characters. Targets: under 20 us to
// step the animators of the characters and their weapons, and another 50 us to pose all bones.

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace
{

constexpr int LAYERS = 6;
constexpr int STATES = 20;
constexpr int CHARACTERS = 8;

// As large as a character's controller: every state can be reached from anywhere in its layer.
std::string CharacterFile()
{
	// Builds the XML text of a controller with two clips and LAYERS layers. Every layer gets
	// STATES numbered states and as many transitions that stand outside of any state, which makes
	// 120 of those in all.
	std::string text = "<Controller><Float Name='Speed'/><Float Name='Direction'/>";
	for (int i = 0; i < STATES; ++i)
	{
		text += "<Integer Name='P" + std::to_string(i) + "'/>";
	}
	std::string bones;
	// Takes the bones that come before LeftToes in the enum, as MakeCharacters does, so that each
	// animated bone has an object.
	for (int bone = 0; bone < static_cast<int>(engine::BodyBone::LeftToes); ++bone)
	{
		bones += "<Bone Name='" + std::string(engine::EnumName(static_cast<engine::BodyBone>(bone))) +
		         "'><Key Rotation='0 10 0'/><Key Time='0.5' Rotation='20 0 0'/><Key Time='1'/></Bone>";
	}
	text += "<Clip Name='Walk' Loop='true'>" + bones + "</Clip><Clip Name='Run' Length='0.7' Loop='true'>" + bones +
	        "</Clip>";
	for (int layer = 0; layer < LAYERS; ++layer)
	{
		text += "<Layer Name='Layer" + std::to_string(layer) + "'>";
		text += layer == 0 ? "<State Name='Move' BlendBy='Speed Direction'><Blend Clip='Walk'/>"
		                     "<Blend Clip='Run' At='1 0'/><Blend Clip='Run' At='0 1'/></State>"
		                   : "<State Name='Empty'/>";
		for (int state = 0; state < STATES; ++state)
		{
			const std::string number = std::to_string(state);
			// Each numbered state can go back to S0, and the transition added below leads to it
			// from anywhere when its own P parameter is 1. No benchmark here sets a P parameter.
			text += "<State Name='S" + number + "' Clip='Walk'><To State='S0' Exit='1' When='P1 = 3'/></State>";
			text += "<To State='S" + number + "' When='P" + number + " = 1, Speed > 0.5' Duration='0.1'/>";
		}
		text += "</Layer>";
	}
	return text + "</Controller>";
}

std::vector<engine::Animator*> MakeCharacters()
{
	// The controller is loaded from a file in a temporary folder. The data folder is changed only
	// for that and then put back, as ServerWithPeople loads its characters from the usual one. The
	// storage folder stays changed, and LoadController relies on it.
	const std::string folder = engine::Resources::DataFolder();
	engine::Storage::SetFolder((std::filesystem::temp_directory_path() / "heist-bench").string());
	engine::Storage::Write("Character.animator", CharacterFile());
	engine::Resources::SetDataFolder(engine::Storage::Folder());
	const auto controller = engine::Resources::Load<engine::AnimatorController>("Character");
	engine::Resources::SetDataFolder(folder);
	std::vector<engine::Animator*> animators;
	for (int i = 0; i < CHARACTERS; ++i)
	{
		engine::SceneObject* bone = &engine::SceneObject::Create("Character");
		animators.push_back(&bone->AddComponent<engine::Animator>());
		for (int j = 0; j < static_cast<int>(engine::BodyBone::LeftToes); ++j)
		{
			// Each bone is made a child of the one before, so the skeleton is a single chain,
			// where the position of a bone depends on all bones above it.
			bone = &engine::SceneObject::Create(std::string(engine::EnumName(static_cast<engine::BodyBone>(j))), bone);
		}
		animators.back()->SetController(controller);
	}
	return animators;
}

void StepCharacters(benchmark::State& inState)
{
	const std::vector<engine::Animator*> animators = MakeCharacters();
	float speed = 0.0f;
	for (auto _ : inState)
	{
		for (engine::Animator* animator : animators)
		{
			// Gives the animators a new value in each frame. Eight calls per frame bring Speed
			// above 0.5 after about 62 frames, and from then on it meets its part of the
			// transitions' conditions.
			animator->SetFloat("Speed", speed += 0.001f);
		}
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
	// The library may call a benchmark several times to find the number of iterations, so each
	// call removes its characters, or the next one would step them as well.
	engine::Scenes::Clear();
}

void StepAndPoseCharacters(benchmark::State& inState)
{
	const std::vector<engine::Animator*> animators = MakeCharacters();
	std::vector<engine::SceneObject*> hands;
	for (engine::Animator* animator : animators)
	{
		hands.push_back(animator->Bone(engine::BodyBone::RightHand));
	}
	for (auto _ : inState)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
		for (engine::SceneObject* hand : hands)
		{
			// Reading the position needs the current pose, and DoNotOptimize keeps the call from
			// being optimized away.
			benchmark::DoNotOptimize(hand->Position());
		}
	}
	engine::Scenes::Clear();
}

// One ray cast per frame makes all characters update their poses.
void StepAndShootCharacters(benchmark::State& inState)
{
	for (const engine::Animator* animator : MakeCharacters())
	{
		for (int i = 0; i < static_cast<int>(engine::BodyBone::LeftToes); ++i)
		{
			engine::SceneObject* bone = animator->Bone(static_cast<engine::BodyBone>(i));
			bone->SetLayer(17);
			bone->AddComponent<engine::SphereCollider>().SetRadius(0.1f);
		}
	}
	// 0 measures the frames alone, 1 adds the ray. The difference is the cost of the ray cast and
	// of the poses it needs.
	const bool hasRay = inState.range(0) != 0;
	for (auto _ : inState)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
		if (hasRay)
		{
			benchmark::DoNotOptimize(engine::PhysicsWorld::Raycast({{0.0f, 5.0f, 0.0f}, {0.0f, -1.0f, 0.0f}}, 10.0f));
		}
	}
	engine::Scenes::Clear();
}

// The game's real characters, moving and under fire, compared with an empty level. Target: at most 0.5 % of a core for
// eight of them, which is 167 us per frame.
void ServerWithPeople(benchmark::State& inState)
{
	const auto count = static_cast<int>(inState.range(0));
	// The count is an index limit for this array, so it must not be above eight.
	const char* const names[] = {"Marlow",    "Rigby",     "Kessel",    "Penrose",
	                             "NoraVance", "OwenTrask", "LuciaMarr", "VictorHale"};
	std::vector<engine::Animator*> people;
	for (int i = 0; i < count; ++i)
	{
		const auto body = engine::Template::Load(std::string("Characters/3PV_Character_") + names[i]);
		engine::SceneObject& person = *body.Instantiate();
		// One unit apart on the X axis, where the shots below look for them.
		person.SetPosition({static_cast<float>(i), 0.0f, 0.0f});
		person.SetActive(true);
		people.push_back(person.GetComponent<engine::Animator>());
		people.back()->SetInteger("Weapon_Type", 2);
		people.back()->SetBool("Shoot", i % 2 == 0);
	}
	long frame = 0;
	for (auto _ : inState)
	{
		for (engine::Animator* person : people)
		{
			// Switches every 30 frames: 5 in frames 0 to 29, 2 in frames 30 to 59, then 5 again.
			person->SetFloat("Speed", frame / 30 % 2 == 0 ? 5.0f : 2.0f);
		}
		engine::Frame::Run(engine::Time::SERVER_FRAME);
		// Three shots a second, each at another character.
		if (++frame % 10 == 0)
		{
			// Frame 10 shoots at X = 1, frame 70 at 7 and frame 80 at 0 again. With a count of 0
			// the rays are cast as well, so the two runs differ only by the people.
			const float place = static_cast<float>(frame / 10 % 8);
			benchmark::DoNotOptimize(engine::PhysicsWorld::Raycast({{place, 1.4f, -9.0f}, {0.0f, 0.0f, 1.0f}}, 20.0f));
		}
	}
	engine::Scenes::Clear();
}

void LoadController(benchmark::State& inState)
{
	// Called only to write the controller's file, so its characters are removed at once. It has
	// put the data folder back, which is therefore set again to the folder of that file.
	MakeCharacters();
	engine::Scenes::Clear();
	engine::Resources::SetDataFolder(engine::Storage::Folder());
	for (auto _ : inState)
	{
		benchmark::DoNotOptimize(engine::AnimatorController::LoadResource("Character"));
	}
}

BENCHMARK(StepCharacters);
BENCHMARK(StepAndPoseCharacters);
BENCHMARK(StepAndShootCharacters)->Arg(0)->Arg(1);
BENCHMARK(ServerWithPeople)->Arg(0)->Arg(8);
BENCHMARK(LoadController)->Unit(benchmark::kMillisecond);

} // namespace
