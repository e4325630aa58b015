#include "game/net/entities/world/GameInitializer.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "game/characters/records/HumanGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/presentation/cameras/CameraProfileManager.h"

using engine::Vector3;

namespace
{

const engine::Registration<GameInitializer> GAME_INITIALIZER_REGISTRATION("GameInitializer");

constexpr Vector3 CAMERA_OFFSET = Vector3::Up();

// Creates an active copy of the template at the respawn point of the police. If there is none, it stays where its
// template has it.
void PlaceAtStart(const engine::Template& inTemplate, const Vector3& inOffset)
{
	engine::SceneObject* object = inTemplate ? inTemplate.Instantiate() : nullptr;
	if (object == nullptr)
	{
		return;
	}
	if (const PlayerRespawnPoint* point = PlayerRespawnPointManager::GetPlayerRespawner(
	        MultiplayerDefs::Team::Team1, MultiplayerDefs::Side::SideBlue))
	{
		object->SetPose(point->Holder().Position() + inOffset, point->Holder().Rotation());
	}
	else
	{
		engine::Log::Error("There is no respawn point for " + object->Name());
	}
	// The HUD asks for the player's side as soon as the player is activated.
	if (auto* player = object->GetComponentInChildren<HumanGameData>(true))
	{
		player->SetMultiplayerSide(MultiplayerDefs::Side::SideBlue);
	}
	object->SetActive(true);
}

} // namespace

void GameInitializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_DefaultPlayer", &GameInitializer::m_DefaultPlayer);
	outType.Field("m_ServerFreeCamera", &GameInitializer::m_ServerFreeCamera);
}

void GameInitializer::HandleCreated()
{
	if (!NetworkingUtilities::IsMultiplayerRunning())
	{
		Holder().AddComponent<PlayerRespawnPointManager>();
		StartTask(CreatePlayer());
	}
	else if (NetworkingUtilities::IsServer())
	{
		StartTask(CreateServerFreeCamera());
	}
}

engine::Task GameInitializer::CreatePlayer()
{
	// The groups of respawn points register when they start.
	co_await engine::NextFrame();
	PlaceAtStart(m_DefaultPlayer, Vector3::Zero());
}

engine::Task GameInitializer::CreateServerFreeCamera()
{
	co_await engine::NextFrame();
	PlaceAtStart(m_ServerFreeCamera, CAMERA_OFFSET);
	if (engine::Camera* camera = CameraProfileManagerBase::PlayerCamera())
	{
		camera->Holder().SetActive(false);
	}
}
