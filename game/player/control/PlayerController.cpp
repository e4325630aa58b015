#include "game/player/control/PlayerController.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/SpeechManager.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/input/actions/InputManager.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"
#include "game/player/viewmodel/WeaponSelector.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;
using Springs::StiffnessAndDumping::SpringParameters;
using Springs::StiffnessAndDumping::TransformTypes;

namespace
{

const engine::Registration<PlayerController> PLAYER_CONTROLLER_REGISTRATION("PlayerController");
const engine::Registration<LegsPointer> LEGS_POINTER_REGISTRATION("LegsPointer");

constexpr const char* BREATHING = "Cached/PlayerSprinting1";
// Shorter than any jump. Otherwise the server's body would jump twice.
constexpr double JUMP_KEY_SECONDS = 11.5 / 60.0;

constexpr float STRONGEST_LANDING = -30.0f;
constexpr float LANDING_WEAPON_KICK = 0.03f;
constexpr float LANDING_CAMERA_WEAPON_KICK = 0.1f;
constexpr float LANDING_PITCH_KICK = -0.8f;

constexpr double SECONDS_BETWEEN_KICKS = 0.6;
constexpr float STRONGEST_KICK = 40.0f;
constexpr float KICK_FOR_ALL_HEALTH = 1000.0f;

constexpr float CROUCHING_HEIGHT = 0.5f;

// A spring for the vertical position, limited to inLowest and HIGHEST.
std::shared_ptr<SpringParameters> HeightSpring(float inStiffness, float inDamping, float inLowest)
{
	constexpr float HIGHEST = 0.1f;
	auto parameters = std::make_shared<SpringParameters>(0.0f, inStiffness, 0.0f, 0.0f, inDamping, 0.0f);
	parameters->m_MinStateValue = Vector3::Up() * inLowest;
	parameters->m_MaxStateValue = Vector3::Up() * HIGHEST;
	return parameters;
}

} // namespace

PlayerController::PlayerController() = default;
PlayerController::~PlayerController() = default;

void PlayerController::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Movement", &PlayerController::m_Movement);
	outType.Field("m_Looking", &PlayerController::m_Looking);
}

void LegsPointer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LegTransforms", &LegsPointer::m_LegTransforms);
}

// --- Creation and destruction ---

void PlayerController::HandleCreated()
{
	m_IsController = NetworkingUtilities::IsController(*this);
	m_PlayerData = GetComponentInParents<::PlayerData>();
	m_PlayerGameData = m_PlayerData ? m_PlayerData->GetComponent<::PlayerGameData>() : nullptr;
	m_CharacterController = GetComponent<engine::CharacterController>();
	m_PlayerStatus = GetComponent<PlayerStatus>();
	m_WeaponLoader = GetComponentInChildren<AssetLoader_Weapon>();
	RegisterBody();
	if (m_Movement.m_BreathingAudioSource && SpeechManager::Instance() != nullptr)
	{
		m_Movement.m_BreathingAudioSource->SetClip(
		    SpeechManager::LoadSpeech(BREATHING, SpeechManager::SpeechIdSuffix()));
	}
	m_ControllerMove = std::make_unique<::ControllerMove>(*m_PlayerGameData, m_Movement, Holder(),
	                                                      *m_CharacterController, *m_PlayerStatus);
	if (m_IsController)
	{
		BlockInput(true);
		if (m_WeaponLoader)
		{
			m_WeaponLoader->OnAllWeaponsLoaded.Add(this, &PlayerController::HandleAllWeaponsLoaded);
		}
	}
	auto* camera = GetComponentInChildren<engine::Camera>(true);
	m_PlayerGameData->SetSceneCamera(camera);
	if (const auto* selector = GetComponentInChildren<WeaponSelector>(true))
	{
		m_FallSpringController =
		    std::make_unique<Spring>(selector->Holder(), TransformTypes::Position, HeightSpring(0.25f, 0.55f, -1.0f));
	}
	if (m_IsController && camera != nullptr)
	{
		m_FallSpringSceneCamera =
		    std::make_unique<Spring>(camera->Holder(), TransformTypes::Rotation,
		                             std::make_shared<SpringParameters>(0.25f, 0.25f, 0.25f, 0.65f, 0.65f, 0.65f));
	}
}

void PlayerController::RegisterBody()
{
	::PlayerGameData& data = *m_PlayerGameData;
	data.SetHumanTransform(Holder());
	data.SetPlayerController(m_CharacterController);
	data.SetPlayerState(m_PlayerStatus);
	data.InitializeMissionStatistic();
	data.SetIsShooting(false);
	data.SetIsAiming(false);
	data.SetIsReloading(false);
	data.SetIsCrouching(false);
	data.SetIsSprinting(false);
	m_OriginalColliderOffset = m_CharacterController->Center();
	m_OriginalColliderHeight = m_CharacterController->Height();
}

void PlayerController::BlockInput(bool inBlock)
{
	::PlayerGameData::BlockAll(inBlock, *this);
}

void PlayerController::HandleAllWeaponsLoaded()
{
	m_WeaponLoader->OnAllWeaponsLoaded.Remove(this, &PlayerController::HandleAllWeaponsLoaded);
	BlockInput(false);
	m_PlayerGameData->SetIsPlayerReady(true);
}

void PlayerController::HandleCameraLoaded(SceneObject& inCameraHolder, SceneObject& inWeaponsHolder)
{
	if (m_TransformLook)
	{
		m_TransformLook->SetLocalRotation({});
	}
	m_TransformLook = inCameraHolder.Parent()->Parent();
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->SetTransformLook(*m_TransformLook);
		m_ControllerLook->Update(engine::Time::Delta());
	}
	else
	{
		m_ControllerLook = std::make_unique<::ControllerLook>(*m_PlayerGameData, m_Looking, Holder(), *m_TransformLook,
		                                                      *m_PlayerStatus);
		m_ControllerLook->Enable();
	}
	m_FallSpringWeaponCamera =
	    std::make_unique<Spring>(inWeaponsHolder, TransformTypes::Position, HeightSpring(0.45f, 0.75f, -0.3f));
}

void PlayerController::HandleEnabled()
{
	if (m_WeaponLoader)
	{
		Listen(m_WeaponLoader->OnCameraLoaded, &PlayerController::HandleCameraLoaded);
	}
	Listen(m_PlayerStatus->OnDamageReceived, &PlayerController::HandleDamage);
	Listen(m_PlayerGameData->OnIsCrouchingChanged, &PlayerController::HandleCrouchingChanged);
	m_ControllerMove->Enable();
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->Enable();
	}
}

void PlayerController::HandleDisabled()
{
	m_ControllerMove->Disable();
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->Disable();
	}
}

void PlayerController::HandleDestroyed()
{
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetPlayerController(nullptr);
		m_PlayerGameData->SetSceneCamera(nullptr);
	}
}

void PlayerController::SetAngle(float inYaw, float inPitch)
{
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->SetAngle(inYaw, inPitch, true);
	}
	else
	{
		Holder().SetEuler({0.0f, inYaw, 0.0f});
	}
}

void PlayerController::TurnTo(float inYaw)
{
	SetAngle(inYaw, 0.0f);
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->ApplyYawPitchToTransforms(inYaw, 0.0f);
	}
}

// --- Updates ---

void PlayerController::HandleLateUpdate()
{
	if (NetworkingUtilities::IsServer())
	{
		return; // there the player's entity moves the body
	}
	// Reports a press only if it triggers a jump here. The server would keep one in mid-air until the landing, and jump
	// alone.
	if (m_ControllerMove->IsAboutToJump())
	{
		StartTask(KeepJumpKey(++m_TaskID));
	}
	m_ControllerMove->Update(engine::Time::Delta());
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->Update(engine::Time::Delta());
	}
}

engine::Task PlayerController::KeepJumpKey(int inId)
{
	m_IsJumpKeyDown = true;
	co_await engine::Seconds(JUMP_KEY_SECONDS);
	if (inId == m_TaskID)
	{
		m_IsJumpKeyDown = false;
	}
}

void PlayerController::HandlePhysicsStep()
{
	constexpr auto STEP = static_cast<float>(engine::Time::PHYSICS_STEP);
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->FixedUpdate(STEP);
	}
	for (Spring* spring : {m_FallSpringController.get(), m_FallSpringSceneCamera.get(), m_FallSpringWeaponCamera.get()})
	{
		if (spring != nullptr)
		{
			spring->FixedUpdate(STEP);
		}
	}
	WatchFall();
}

void PlayerController::WatchFall()
{
	if (m_PlayerStatus->IsDeath())
	{
		// Otherwise the respawn would look like the landing.
		m_IsFalling = false;
		m_MaxVelocityY = 0.0f;
	}
	else if (!m_ControllerMove->State().m_IsGrounded)
	{
		m_IsFalling = true;
		m_MaxVelocityY = std::min(m_MaxVelocityY, m_CharacterController->Velocity().Y);
	}
	else if (std::exchange(m_IsFalling, false))
	{
		DoFall(std::exchange(m_MaxVelocityY, 0.0f));
	}
}

void PlayerController::DoFall(float inSpeed)
{
	const float strength = std::clamp(2.0f * inSpeed, STRONGEST_LANDING, 0.0f);
	const Vector3 weaponKick = Vector3::Up() * (strength * LANDING_WEAPON_KICK);
	if (m_FallSpringController != nullptr)
	{
		m_FallSpringController->AddVelocity(weaponKick);
	}
	if (m_FallSpringSceneCamera != nullptr)
	{
		m_FallSpringSceneCamera->AddVelocity(Vector3::Right() * (strength * LANDING_PITCH_KICK));
	}
	if (m_FallSpringWeaponCamera != nullptr)
	{
		m_FallSpringWeaponCamera->AddVelocity(weaponKick * LANDING_CAMERA_WEAPON_KICK);
	}
}

// --- Damage and crouching ---

void PlayerController::HandleDamage(float inDamage, float, float, DestructionDefs::DamageType inType, const HitInfo*,
                                    bool)
{
	// A client receives each hit twice: first without damage, for its direction, and then with the damage.
	if (inDamage <= 0.0f || engine::Time::Now() < m_NextKickTimestamp || DestructionDefs::IsSlowDamage(inType))
	{
		return;
	}
	m_NextKickTimestamp = engine::Time::Now() + SECONDS_BETWEEN_KICKS;
	if (m_FallSpringSceneCamera != nullptr)
	{
		const float strength = std::min(KICK_FOR_ALL_HEALTH / m_PlayerStatus->MaximumHP() * inDamage, STRONGEST_KICK);
		const float side = engine::Random::Value() < 0.5f ? -1.0f : 1.0f;
		m_FallSpringSceneCamera->AddVelocity(Vector3::Forward() * (strength * side));
	}
}

void PlayerController::HandleCrouchingChanged(bool inIsCrouching)
{
	const float share = inIsCrouching ? CROUCHING_HEIGHT : 1.0f;
	m_CharacterController->SetCenter(m_OriginalColliderOffset * share);
	m_CharacterController->SetHeight(m_OriginalColliderHeight * share);
}
