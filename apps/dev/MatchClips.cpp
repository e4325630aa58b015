#include "apps/dev/MatchClips.h"

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/modes/GameManager.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/presentation/sectors/Sector.h"
#include "game/presentation/sectors/SectorGraph.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

using engine::Vector3;
using CameraType = CameraProfileManagerBase::CameraType;

namespace
{

constexpr Vector3 CHEST{0.0f, 1.3f, 0.0f};

bool IsThere(const HumanGameData& inHuman)
{
	// Between rounds, all bots are parked far above the map.
	constexpr float END_OF_MAPS = 500.0f;
	const engine::SceneObject* const body = inHuman.HumanTransform();
	return body != nullptr && body->IsActive() && inHuman.HumanState() != nullptr && !inHuman.HumanState()->IsDeath() &&
	       body->Position().Y < END_OF_MAPS && &inHuman != PlayerGameData::CurrentClient();
}

struct Fight
{
	engine::Ref<HumanGameData> Fighter;
	engine::Ref<HumanGameData> Enemy;
};

// Returns two close enemies that see each other, preferably with the first one shooting. Skips the last fighter.
Fight FindFight(const HumanGameData* inLast)
{
	constexpr float FARTHEST = 16.0f; // metres
	constexpr float SHOOTS = 10.0f;
	Fight best;
	float least = FARTHEST;
	const std::vector<HumanGameData*> humans = engine::FindComponents<HumanGameData>();
	for (HumanGameData* const fighter : humans)
	{
		for (HumanGameData* const enemy : humans)
		{
			if (fighter == inLast || !IsThere(*fighter) || !IsThere(*enemy) ||
			    fighter->MultiplayerSide() == enemy->MultiplayerSide())
			{
				continue;
			}
			const Vector3 from = fighter->HumanTransform()->Position() + CHEST;
			const Vector3 to = enemy->HumanTransform()->Position() + CHEST;
			const float distance = engine::Distance(from, to);
			const float price = distance - (fighter->IsShooting() ? SHOOTS : 0.0f);
			if (distance < FARTHEST && price < least && HasLineOfSight(from, to, STATIC_SIGHT_LAYERS))
			{
				least = price;
				best = {fighter, enemy};
			}
		}
	}
	return best;
}

// Spectator camera that follows a fight, without HUD and local player.
class FightCamera
{
public:
	explicit FightCamera(bool inFromAbove) : m_IsAbove(inFromAbove) {}

	bool Begin()
	{
		m_Fight = FindFight(m_Fight.Fighter.Get());
		m_Way = {};
		m_IsOver = false;
		return m_Fight.Fighter.Get() != nullptr;
	}

	void Follow()
	{
		if (CameraProfileManagerBase* cameras = CameraProfileManagerBase::Instance())
		{
			cameras->ActivateCamera(CameraType::Environment);
		}
		HideOwnPlayer();
		engine::Camera* const camera = CameraProfileManagerBase::EnvironmentCamera();
		// The camera stays where the fighter died and doesn't follow them after the respawn.
		m_IsOver = m_IsOver || !m_Fight.Fighter || !IsThere(*m_Fight.Fighter);
		if (camera == nullptr || m_IsOver)
		{
			return;
		}
		const Vector3 fighter = m_Fight.Fighter->HumanTransform()->Position() + CHEST;
		if (m_Fight.Enemy && m_Fight.Enemy->HumanTransform() != nullptr && IsThere(*m_Fight.Enemy))
		{
			const Vector3 way = FlatDirection(m_Fight.Enemy->HumanTransform()->Position() + CHEST - fighter);
			m_Way = m_Way == Vector3::Zero() ? way : engine::Lerp(m_Way, way, 0.05f).Normalized();
		}
		m_IsAbove ? LookDown(*camera, fighter) : LookOverShoulder(*camera, fighter);
	}

private:
	// Hides the HUD and the first-person arms.
	static void HideOwnPlayer()
	{
		const std::vector<engine::Canvas*> canvases = engine::Canvas::All();
		for (engine::Canvas* canvas : canvases)
		{
			canvas->SetEnabled(false);
		}
		const PlayerGameData* const self = PlayerGameData::CurrentClient();
		for (engine::Renderer* part : self != nullptr ? self->Holder().GetComponentsInChildren<engine::Renderer>()
		                                              : std::vector<engine::Renderer*>())
		{
			part->SetEnabled(false);
		}
	}

	void LookOverShoulder(engine::Camera& outCamera, const Vector3& inFighter)
	{
		constexpr float MORE_ROOM = 1.0f;
		const Vector3 here = FindPosition(inFighter, m_Shoulder);
		const Vector3 there = FindPosition(inFighter, -m_Shoulder);
		const bool isBetterThere = there.Length() > here.Length() + MORE_ROOM;
		m_Shoulder = isBetterThere ? -m_Shoulder : m_Shoulder;
		engine::SceneObject& eye = outCamera.Holder();
		eye.SetPosition(inFighter + (isBetterThere ? there : here));
		eye.SetRotation(engine::Quaternion::LookRotation(inFighter + m_Way * 5.0f - eye.Position()));
		outCamera.SetFieldOfView(65.0f);
	}

	// Returns the camera's offset behind the fighter, shortened by walls.
	Vector3 FindPosition(const Vector3& inFighter, float inAside) const
	{
		constexpr float BEHIND = 3.4f; // metres
		constexpr float ABOVE = 0.9f;
		constexpr float FROM_WALL = 0.25f;
		const Vector3 wanted = Vector3::Up() * ABOVE + engine::Cross(Vector3::Up(), m_Way) * inAside - m_Way * BEHIND;
		const Vector3 direction = wanted.Normalized();
		const auto wall =
		    engine::PhysicsWorld::Raycast({inFighter, direction}, wanted.Length() + FROM_WALL, STATIC_SIGHT_LAYERS);
		return direction * (wall ? std::max(wall->Distance - FROM_WALL, 0.1f) : wanted.Length());
	}

	// Top-down view. The near plane cuts off everything above head height.
	static void LookDown(engine::Camera& outCamera, const Vector3& inFighter)
	{
		constexpr float HEIGHT = 40.0f; // metres
		constexpr float OVER_HEADS = 1.0f;
		// Sector culling hides rooms without a player, and would do so again with every door that opens.
		const std::vector<Sector*> rooms = engine::FindComponents<Sector>();
		std::for_each(rooms.begin(), rooms.end(), [](Sector* inRoom) { SectorGraph::RemoveSector(*inRoom); });
		std::for_each(rooms.begin(), rooms.end(), [](Sector* inRoom) { inRoom->Show(); });
		// Roofs before the near plane would still occlude the floors below them.
		outCamera.SetUsesOcclusionCulling(false);
		engine::SceneObject& eye = outCamera.Holder();
		eye.SetPosition(inFighter + Vector3::Up() * HEIGHT);
		eye.SetRotation(engine::Quaternion::LookRotation(-Vector3::Up(), Vector3{0.0f, 0.0f, 1.0f}));
		outCamera.SetFieldOfView(22.0f);
		outCamera.SetNearPlane(HEIGHT - OVER_HEADS);
	}

	bool m_IsAbove;
	Fight m_Fight;
	Vector3 m_Way;           // to the enemy, on the ground
	float m_Shoulder = 1.5f; // metres to the right; negative is left
	bool m_IsOver = false;
};

} // namespace

engine::Task KeepClips(ScriptedClient&, std::string inFolder, int inCount, bool inFromAbove)
{
	constexpr int PICTURES = 12;
	constexpr int FRAMES_BETWEEN = 9; // three tenths of a second
	constexpr double SECONDS_BETWEEN_CLIPS = 8.0;
	std::filesystem::create_directories(inFolder);
	FightCamera witness(inFromAbove);
	bool isFine = true;
	for (int clip = 1; clip <= inCount && isFine; ++clip)
	{
		engine::Frame::SetRenderingEnabled(false);
		co_await engine::Seconds(SECONDS_BETWEEN_CLIPS);
		engine::Until hasBegun([&] { return GameManager::IsGameRunning() && witness.Begin(); });
		co_await hasBegun;
		for (int picture = 1; picture <= PICTURES && isFine; ++picture)
		{
			for (int frame = 0; frame < FRAMES_BETWEEN; ++frame)
			{
				// Render some frames before each screenshot, so that characters that come into view are complete.
				engine::Frame::SetRenderingEnabled(frame > FRAMES_BETWEEN / 2);
				witness.Follow();
				co_await engine::NextFrame();
			}
			co_await engine::EndOfFrame();
			char name[32];
			std::snprintf(name, sizeof(name), "/%02d-%02d.png", clip, picture);
			isFine = engine::DrawDevice::Current()->SaveScreenshot(inFolder + name);
		}
	}
	engine::Application::Quit(isFine ? 0 : 1);
}
