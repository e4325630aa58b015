#pragma once

#include "engine/core/Component.h"
#include "game/match/interaction/TargetKind.h"

#include <memory>
#include <vector>

namespace engine
{
class Connection;
}

class GameModeTutorial;
class HumanGameData;
class ITargetedObject;
class TargetObjectClient;
class TargetObjectManager;
struct BotHolder;
struct ClientHolder;

// Detects who uses an object by standing in front of it. The server checks every human in each frame: those who are
// near, face the object and may use it do so, without a request from the client. Offline, it checks the local player.
// On the object or below it.
class TargetInteraction final : public engine::Component
{
public:
	using TargetKind = ::TargetKind;
	using TargetState = ::TargetState;

	ITargetedObject* TargetObject() const { return m_TargetObject.Get(); }
	void SetTargetObject(engine::Ref<ITargetedObject> inObject);
	// Whether the human stands in front of the object and faces it. The leeway is in metres.
	bool IsInRange(const HumanGameData& inHuman, float inLeeway = 0.0f) const;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleStarted() override;
	void HandleUpdate() override;

private:
	// A human who may use the object. Without a client or bot, it is the local player.
	struct ClientWatchInfo
	{
		engine::Ref<ClientHolder> m_Holder;
		engine::Ref<BotHolder> m_BotHolder;
		engine::Ref<engine::SceneObject> m_HumanTransform;
		engine::Ref<HumanGameData> m_HumanGameData;
		float m_RequiredHoldTime = 5.0f;
		float m_Speed = 1.0f; // depends on the character's passive ability
		TargetState m_TargetState = TargetState::Stopped;
		bool m_PreviousState = false; // counted as a user
		engine::Vector3 m_LastPlace;
	};

	engine::Task WatchRosters();
	engine::Task WatchLocalPlayer();
	void AddClient(ClientHolder& inClient);
	void RemoveClient(ClientHolder& inClient);
	void AddAI(BotHolder& inBot);
	void RemoveAI(BotHolder& inBot);
	void Watch(ClientWatchInfo inInfo, const engine::SceneObject* inBody);
	template <class Condition>
	void Unwatch(Condition inCondition);

	// --- Per-frame check of one human ---
	void Check(ClientWatchInfo& outInfo);
	bool IsWallBetween(const engine::Vector3& inEyes, const engine::Vector3& inTarget) const;
	bool IsTryingToUse(ClientWatchInfo& outInfo) const;
	void Start(ClientWatchInfo& outInfo);
	void Continue(ClientWatchInfo& outInfo);
	float ShortestHoldTime() const;
	void Stop(ClientWatchInfo& outInfo);
	void Reset(ClientWatchInfo& outInfo);

	// Sends the value to the human's client, or offline, shows it here.
	template <class Value>
	void Report(const ClientWatchInfo& inInfo, Value inValue,
	            void (TargetObjectManager::*inSend)(const engine::Connection*, Value),
	            void (TargetObjectClient::*inShow)(Value)) const;
	void ReportState(ClientWatchInfo& outInfo, TargetState inState) const;
	void ReportKind(const ClientWatchInfo& inInfo, TargetKind inKind) const;
	void ReportProgress(const ClientWatchInfo& inInfo, float inProgress) const;

	// --- Set in the level ---
	float m_Distance = 1.0f;
	float m_PlayerOffsetY = 0.5f;
	float m_InteractionSector = 60.0f; // degrees, full angle

	// --- Runtime state ---
	float m_HalfSector = 0.0f;       // radians
	float m_FarthestDistance = 0.0f; // including the height
	engine::Ref<ITargetedObject> m_TargetObject;
	std::vector<std::shared_ptr<ClientWatchInfo>> m_WatchedList;
	int m_UsersCount = 0;
	float m_Time = 0.0f; // accumulated by all users
	engine::Ref<GameModeTutorial> m_GameModeTutorial;
};
