#include "game/weapons/explosives/FlashGrenadeBullet.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/match/modes/GameModeData.h"
#include "game/net/schema/CombatEvents.h"
#include "game/weapons/explosives/FlashGrenadeManager.h"

#include <algorithm>

using engine::Vector3;

namespace
{

const engine::Registration<FlashGrenadeBullet> FLASH_GRENADE_REGISTRATION("FlashGrenadeBullet");

constexpr float MIN_FLASH_RADIUS = 1.0f;
constexpr float MAX_FLASH_RADIUS = 20.0f;
constexpr float FLASH_HEIGHT = 0.2f;

// Unlike a blast, the light passes through glass.
bool IsVisibleFrom(const Vector3& inFlash, const engine::SceneObject* inTarget)
{
	const Vector3 source = inFlash + Vector3::Up() * FLASH_HEIGHT;
	const Vector3 way = inTarget != nullptr ? inTarget->Position() - source : Vector3::Zero();
	return inTarget != nullptr && !RaycastThroughGlass({source, way}, way.Length(), Physics::Obstacles);
}

} // namespace

void FlashGrenadeBullet::HandleStarted()
{
	GrenadeBullet::HandleStarted();
	if (FlashGrenadeManager* manager = FlashGrenadeManager::Instance())
	{
		manager->Register(*this);
	}
}

void FlashGrenadeBullet::HandleDestroyed()
{
	if (FlashGrenadeManager* manager = FlashGrenadeManager::Instance())
	{
		manager->Unregister(*this);
	}
}

void FlashGrenadeBullet::Explode(const Vector3&, bool inIsSynchronizedExplosion)
{
	if (!BeginExplosion(inIsSynchronizedExplosion))
	{
		return;
	}
	ShowExplosion();
	ReportExplosion();
	FlashClient();
	const float range = m_Properties.FalloffDistanceMax;
	FlashServerSurroundings(Holder(), range > 0.0f ? std::clamp(range, MIN_FLASH_RADIUS, MAX_FLASH_RADIUS) : m_Radius,
	                        m_Properties.SecondaryDamage);
	FireExplosionEvent();
	EnableRenderer(false);
	TryDestroy();
	EnablePhysics(false);
}

void FlashGrenadeBullet::FlashClient()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const HumanBrain* brain = player != nullptr ? player->HumanBrain() : nullptr;
	if (brain != nullptr && IsVisibleFrom(Holder().Position(), brain->Memory().GetShootAtTransform()))
	{
		OnFlashExplosion(*this);
	}
}

void FlashGrenadeBullet::FlashServerSurroundings(const engine::SceneObject& inSource, float inRadius, float inDuration)
{
	const TeamAIManager* manager = TeamAIManager_Component::Instance();
	if (manager == nullptr || (!NetworkingUtilities::HasAuthority() && GameModeData::IsPvpMultiplayer()))
	{
		return;
	}
	std::vector<DistanceInfo> around;
	manager->GetBrainsInRange(inSource, inRadius, around);
	for (const DistanceInfo& found : around)
	{
		if (BasicBrain* brain = found.Brain())
		{
			FlashBrain(inSource.Position(), *brain, inDuration);
		}
	}
}

void FlashGrenadeBullet::FlashBrain(const Vector3& inSourcePosition, BasicBrain& outTarget, float inDuration)
{
	NotifyBrainAboutFlash(outTarget, inDuration, inSourcePosition);
	engine::SceneObject* aim = outTarget.Memory().GetShootAtTransform();
	if (!IsVisibleFrom(inSourcePosition, aim))
	{
		return;
	}
	if (engine::NetEntity* entity = NetworkingEventSupport::GetNetEntityFromTransform(&aim->Root()))
	{
		SendFlashEvent(*entity, inDuration);
	}
	else
	{
		engine::Log::Error("Flash not sent: " + aim->Root().Name() + " has no network entity");
	}
}

void FlashGrenadeBullet::NotifyBrainAboutFlash(BasicBrain& outBrain, float inDuration, const Vector3& inOrigin)
{
	const auto* memory = dynamic_cast<const HumanMemory*>(&outBrain.Memory());
	if (memory != nullptr && memory->HumanResources != nullptr)
	{
		memory->HumanResources->FlashHitTimestamp.SetValue(engine::Time::Now());
		memory->HumanResources->FlashHitDuration.SetValue(inDuration);
		memory->HumanResources->FlashPosition.SetValue(inOrigin);
	}
}

void FlashGrenadeBullet::SendFlashEvent(engine::NetEntity& inTarget, float inDuration)
{
	const auto event = Player_FlashEvent::Create(engine::EventTargets::Everyone);
	event->SetTarget(&inTarget);
	event->SetDuration(inDuration);
	engine::Network::Send(event);
}
