#include "game/match/interaction/TargetInteraction.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/interaction/ITargetedObject.h"
#include "game/match/interaction/TargetObjectManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/tutorial/GameModeTutorial.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/Participant.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

using engine::Vector3;

namespace
{

const engine::Registration<TargetInteraction> TARGET_INTERACTION_REGISTRATION("TargetInteraction");

// Speed of each user, by the number of users. The last value also holds for more.
constexpr std::array USERS_MULTIPLIER = {0.0f, 1.0f, 1.5f, 1.8f, 2.0f};
constexpr float MAX_HEIGHT = 1.0f;
constexpr Vector3 EYES{0.0f, 1.5f, 0.0f}; // for humans without a camera

// Speed factor of the character's passive ability: heisters can be faster at drills, police at jamming them.
float AbilityFactor(const Participant& inUser)
{
	const PlayerData* local = inUser.IsKnown() ? nullptr : PlayerData::CurrentClient(); // without a server
	const PlayerDefs::PlayerCharacter character = local != nullptr ? local->CurrentCharacter() : inUser.Character;
	const bool isCop = MultiplayerDefs::GetSideFromCharacter(character) == MultiplayerDefs::Side::SideBlue;
	return 1.0f + PassiveBonus(character, inUser.Build != nullptr ? inUser.Build->CharacterLevel() : 1,
	                           isCop ? PassiveAbilityType::JamDrill : PassiveAbilityType::StartDrill);
}

} // namespace

void TargetInteraction::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Distance", &TargetInteraction::m_Distance);
	outType.Field("m_PlayerOffsetY", &TargetInteraction::m_PlayerOffsetY);
	outType.Field("m_InteractionSector", &TargetInteraction::m_InteractionSector);
}

void TargetInteraction::SetTargetObject(engine::Ref<ITargetedObject> inObject)
{
	m_TargetObject = std::move(inObject);
}

void TargetInteraction::HandleCreated()
{
	m_HalfSector = m_InteractionSector * 0.5f * engine::DEGREES_TO_RADIANS;
	m_FarthestDistance = m_Distance * 1.7f;
	if (!m_TargetObject)
	{
		m_TargetObject = GetComponentInParents<ITargetedObject>();
	}
}

void TargetInteraction::HandleStarted()
{
	m_GameModeTutorial = engine::FindComponent<GameModeTutorial>();
}

// --- Watched humans ---

void TargetInteraction::HandleEnabled()
{
	if (!NetworkingUtilities::HasAuthority())
	{
		SetEnabled(false);
		return;
	}
	if (NetworkingUtilities::IsServer())
	{
		StartTask(WatchRosters());
	}
	StartTask(WatchLocalPlayer());
}

void TargetInteraction::HandleDisabled()
{
	Unwatch([](const ClientWatchInfo&) { return true; });
}

engine::Task TargetInteraction::WatchRosters()
{
	engine::Until areThere(
	    [] { return ClientManager::Instance() != nullptr && GameModeAIManager::Instance() != nullptr; });
	co_await areThere;
	Listen(ClientManager::Instance()->OnClientCreated, &TargetInteraction::AddClient);
	Listen(ClientManager::Instance()->OnClientLeaved, &TargetInteraction::RemoveClient);
	Listen(GameModeAIManager::Instance()->OnAICreated, &TargetInteraction::AddAI);
	Listen(GameModeAIManager::Instance()->OnAIDestroyed, &TargetInteraction::RemoveAI);
}

engine::Task TargetInteraction::WatchLocalPlayer()
{
	engine::Until isThere([] { return PlayerGameData::CurrentClient() != nullptr; });
	co_await isThere;
	Watch({}, &PlayerGameData::CurrentClient()->Holder());
}

void TargetInteraction::AddClient(ClientHolder& inClient)
{
	RemoveClient(inClient);
	ClientWatchInfo info;
	info.m_Holder = inClient;
	Watch(info, inClient.m_PlayerSceneObject.Get());
}

void TargetInteraction::RemoveClient(ClientHolder& inClient)
{
	Unwatch([&](const ClientWatchInfo& inInfo) { return inInfo.m_Holder == &inClient; });
}

void TargetInteraction::AddAI(BotHolder& inBot)
{
	RemoveAI(inBot);
	ClientWatchInfo info;
	info.m_BotHolder = inBot;
	Watch(info, inBot.m_AICharacterSceneObject.Get());
}

void TargetInteraction::RemoveAI(BotHolder& inBot)
{
	Unwatch([&](const ClientWatchInfo& inInfo) { return inInfo.m_BotHolder == &inBot; });
}

void TargetInteraction::Watch(ClientWatchInfo inInfo, const engine::SceneObject* inBody)
{
	inInfo.m_HumanGameData = inBody != nullptr ? inBody->GetComponent<HumanGameData>() : nullptr;
	if (!inInfo.m_HumanGameData)
	{
		engine::Log::Error("TargetInteraction - PlayerGameData is null");
		return;
	}
	inInfo.m_HumanTransform = inInfo.m_HumanGameData->HumanTransform();
	if (!inInfo.m_HumanTransform)
	{
		engine::Log::Error("TargetInteraction - player transform is null");
		return;
	}
	m_WatchedList.push_back(std::make_shared<ClientWatchInfo>(std::move(inInfo)));
}

template <class Condition>
void TargetInteraction::Unwatch(Condition inCondition)
{
	std::erase_if(m_WatchedList, [&](const std::shared_ptr<ClientWatchInfo>& inInfo) {
		const bool isMeant = inCondition(*inInfo);
		// A user who leaves during the interaction must not stay in the count.
		if (isMeant && inInfo->m_PreviousState)
		{
			Stop(*inInfo);
		}
		return isMeant;
	});
}

// --- Per-frame checks ---

void TargetInteraction::HandleUpdate()
{
	if (m_GameModeTutorial &&
	    m_GameModeTutorial->TutorialState() == GameModeTutorial::TutorialModeState::Scene1FirstCop)
	{
		return;
	}
	// Using the object can disable this component and clear the list.
	const std::vector<std::shared_ptr<ClientWatchInfo>> watched = m_WatchedList;
	for (const std::shared_ptr<ClientWatchInfo>& info : watched)
	{
		if (m_TargetObject && IsRunning())
		{
			Check(*info);
		}
	}
}

void TargetInteraction::Check(ClientWatchInfo& outInfo)
{
	const HumanStatus* status = outInfo.m_HumanGameData ? outInfo.m_HumanGameData->HumanState() : nullptr;
	if (!outInfo.m_HumanTransform || !outInfo.m_HumanGameData || (status != nullptr && status->IsDeath()))
	{
		if (outInfo.m_PreviousState)
		{
			Stop(outInfo);
		}
		return;
	}
	const bool isUsing = m_TargetObject->GetActualStateByTarget(*outInfo.m_HumanGameData, IsTryingToUse(outInfo));
	if (!isUsing && outInfo.m_PreviousState)
	{
		Stop(outInfo);
	}
	else if (isUsing && !outInfo.m_PreviousState)
	{
		outInfo.m_PreviousState = true;
		Start(outInfo);
		++m_UsersCount;
	}
	else if (isUsing)
	{
		Continue(outInfo);
	}
}

// Bots look ahead while running, and would use everything that they run past.
bool TargetInteraction::IsTryingToUse(ClientWatchInfo& outInfo) const
{
	constexpr float BOT_RUNNING_SPEED = 1.5f; // metres per second
	const Vector3 place = outInfo.m_HumanTransform->Position();
	const float way = engine::Distance(place, std::exchange(outInfo.m_LastPlace, place));
	const bool isPassing =
	    outInfo.m_BotHolder && !outInfo.m_PreviousState && way > BOT_RUNNING_SPEED * engine::Time::Delta();
	// Metres by which the server may correct the position of a player who stands still. This must not interrupt the
	// interaction.
	constexpr float LEEWAY = 0.2f;
	return !isPassing && IsInRange(*outInfo.m_HumanGameData, outInfo.m_PreviousState ? LEEWAY : 0.0f);
}

bool TargetInteraction::IsInRange(const HumanGameData& inHuman, float inLeeway) const
{
	const Vector3 target = Holder().Position();
	const Vector3 human = inHuman.HumanTransform()->Position();
	const Vector3 way = target - human;
	if (std::abs(way.Y) >= MAX_HEIGHT || std::hypot(way.X, way.Z) >= m_Distance + inLeeway ||
	    (way - Vector3(0.0f, m_PlayerOffsetY, 0.0f)).Length() > m_FarthestDistance + inLeeway)
	{
		return false;
	}
	const auto* player = dynamic_cast<const PlayerGameData*>(&inHuman);
	const engine::Camera* camera = player != nullptr ? player->SceneCamera() : nullptr;
	const Vector3 eyes = camera != nullptr ? camera->Holder().Position() : human + EYES;
	const Vector3 view = camera != nullptr ? camera->Holder().Forward() : inHuman.HumanTransform()->Forward();
	// The nearer the target, the more a step aside changes its direction.
	const Vector3 line = target - eyes;
	const float turn = std::asin(std::min(inLeeway / std::max(line.Length(), inLeeway + 0.001f), 1.0f));
	return engine::Dot(line.Normalized(), view) > std::cos(m_HalfSector + turn) && !IsWallBetween(eyes, target);
}

// Prevents interactions through walls.
bool TargetInteraction::IsWallBetween(const Vector3& inEyes, const Vector3& inTarget) const
{
	constexpr float TARGET_MARGIN = 0.7f; // metres around the target that aren't checked
	const Vector3 way = inTarget - inEyes;
	const float length = way.Length() - TARGET_MARGIN;
	if (length <= 0.0f)
	{
		return false;
	}
	const engine::SceneObject* thing = Holder().Parent();
	const auto hits = engine::PhysicsWorld::RaycastAll({inEyes, way}, length, Physics::StaticObjects);
	return std::any_of(hits.begin(), hits.end(), [thing](const engine::RayHit& inHit) {
		return thing == nullptr || !inHit.Collider->Holder().IsInSubtreeOf(*thing);
	});
}

void TargetInteraction::Start(ClientWatchInfo& outInfo)
{
	const Participant user = outInfo.m_BotHolder ? Participant(*outInfo.m_BotHolder)
	                         : outInfo.m_Holder  ? Participant(*outInfo.m_Holder)
	                                             : Participant();
	outInfo.m_HumanGameData->SetIsUsingTarget(true);
	// Before `OnTargetStartedUsing`, which can change the result.
	outInfo.m_RequiredHoldTime = m_TargetObject->GetRequiredTime();
	outInfo.m_Speed = AbilityFactor(user);
	ReportKind(outInfo, m_TargetObject->GeTargetKind(*outInfo.m_HumanGameData));
	ReportState(outInfo, TargetState::Started);
	m_TargetObject->OnTargetStartedUsing(user.Id);
}

void TargetInteraction::Continue(ClientWatchInfo& outInfo)
{
	if (outInfo.m_RequiredHoldTime <= 0.0f)
	{
		m_Time = 0.0f;
		m_TargetObject->OnTargetUsed(*outInfo.m_HumanGameData);
		return;
	}
	const std::size_t users = std::min(static_cast<std::size_t>(m_UsersCount), USERS_MULTIPLIER.size() - 1);
	m_Time += outInfo.m_Speed * USERS_MULTIPLIER[users] * engine::Time::UnscaledDelta();
	m_TargetObject->SetTargetProgressTime(m_Time);
	ReportProgress(outInfo, m_Time / ShortestHoldTime());
	if (m_Time > outInfo.m_RequiredHoldTime)
	{
		m_Time = 0.0f;
		m_TargetObject->OnTargetUsed(*outInfo.m_HumanGameData);
		ReportState(outInfo, TargetState::Finished);
		// The human counts as a user until the object rejects them, usually in the next frame.
		Reset(outInfo);
	}
}

// Returns the time after which the interaction ends for all current users, because they share the hold time. Players
// who join a repair have another required time than the player who began it.
float TargetInteraction::ShortestHoldTime() const
{
	float shortest = std::numeric_limits<float>::infinity();
	for (const std::shared_ptr<ClientWatchInfo>& info : m_WatchedList)
	{
		if (info->m_PreviousState)
		{
			shortest = std::min(shortest, info->m_RequiredHoldTime);
		}
	}
	return shortest;
}

void TargetInteraction::Stop(ClientWatchInfo& outInfo)
{
	outInfo.m_PreviousState = false;
	--m_UsersCount;
	Reset(outInfo);
}

void TargetInteraction::Reset(ClientWatchInfo& outInfo)
{
	if (outInfo.m_HumanGameData)
	{
		outInfo.m_HumanGameData->SetIsUsingTarget(false);
	}
	if (outInfo.m_TargetState != TargetState::Finished)
	{
		ReportState(outInfo, TargetState::Stopped);
	}
	ReportKind(outInfo, TargetKind::None);
	ReportProgress(outInfo, 0.0f);
	if (m_UsersCount == 0)
	{
		m_Time = 0.0f;
		if (m_TargetObject)
		{
			m_TargetObject->OnTargetStoppedUsing();
		}
	}
}

// --- Feedback for the player ---

template <class Value>
void TargetInteraction::Report(const ClientWatchInfo& inInfo, Value inValue,
                               void (TargetObjectManager::*inSend)(const engine::Connection*, Value),
                               void (TargetObjectClient::*inShow)(Value)) const
{
	TargetObjectManager* manager = TargetObjectManager::Instance();
	if (manager != nullptr && NetworkingUtilities::IsServer())
	{
		(manager->*inSend)(inInfo.m_Holder ? inInfo.m_Holder->m_Connection.Get() : nullptr, inValue);
	}
	else if (GameManager::Instance() != nullptr)
	{
		(GameManager::Instance()->TargetObject().*inShow)(inValue);
	}
}

void TargetInteraction::ReportState(ClientWatchInfo& outInfo, TargetState inState) const
{
	outInfo.m_TargetState = inState;
	Report(outInfo, inState, &TargetObjectManager::SetState, &TargetObjectClient::SetState);
}

void TargetInteraction::ReportKind(const ClientWatchInfo& inInfo, TargetKind inKind) const
{
	Report(inInfo, inKind, &TargetObjectManager::SetTargetKind, &TargetObjectClient::SetTargetKind);
}

void TargetInteraction::ReportProgress(const ClientWatchInfo& inInfo, float inProgress) const
{
	Report(inInfo, inProgress, &TargetObjectManager::SetProgress, &TargetObjectClient::SetProgress);
}
