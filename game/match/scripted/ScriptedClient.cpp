#include "game/match/scripted/ScriptedClient.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/core/text/TextBase.h"
#include "game/net/entities/combat/NetworkingEventSupport.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"

using engine::Vector3;

namespace
{

const engine::Registration<ScriptedClient> SCRIPTED_CLIENT_REGISTRATION("ScriptedClient");

constexpr float ARRIVED = 0.25f; // metres
constexpr float TURN_PER_STEP = 15.0f;
constexpr float EYE_HEIGHT = 1.62f;
constexpr float LOWEST_LOOK = -25.0f;

Vector3 Horizontal(const Vector3& inVector)
{
	return {inVector.X, 0.0f, inVector.Z};
}

void LogEnd(const char* inWhat, const engine::TokenHandle& inToken)
{
	const auto* reason = dynamic_cast<const NetDisconnectToken*>(inToken.get());
	// A reason may be a text of its own instead of a key.
	const std::string text =
	    reason != nullptr ? TextLocalization::TextBase::GetRaw(reason->ErrorMessage).value_or(reason->ErrorMessage)
	                      : "";
	engine::Log::Information(inWhat + (text.empty() ? "" : ": " + text));
}

std::string NameOf(int inCharacter)
{
	return std::string(engine::EnumName(static_cast<PlayerDefs::PlayerCharacter>(inCharacter)));
}

} // namespace

void ScriptedClient::Join(const engine::EndPoint& inServer, engine::TokenHandle inToken)
{
	engine::Network::Connect(inServer, std::move(inToken));
}

engine::SceneObject* ScriptedClient::Body() const
{
	return NetworkingEventSupport::GetSceneObjectFromNetEntity(m_Entity.Get());
}

void ScriptedClient::GoTo(const Vector3& inPoint)
{
	m_Target = inPoint;
	m_HasTarget = true;
	m_View.reset();
}

engine::Task ScriptedClient::WalkTo(Vector3 inPoint)
{
	GoTo(inPoint);
	const std::function<bool()> isThere = [this] {
		return Body() != nullptr && Horizontal(m_Target - Body()->Position()).Length() < ARRIVED;
	};
	engine::Until arrived(isThere);
	co_await arrived;
}

BodyWish ScriptedClient::Steer(const engine::SceneObject& inBody)
{
	const float yaw = inBody.Euler().Y;
	m_Wish.Yaw = yaw;
	m_Wish.Pitch = 0.0f;
	m_Wish.Move = {};
	const auto turnTo = [&](const Vector3& inWay) {
		const float turn = engine::DeltaAngle(yaw, engine::Quaternion::LookRotation(inWay).Euler().Y);
		m_Wish.Yaw = yaw + std::clamp(turn, -TURN_PER_STEP, TURN_PER_STEP);
		return turn;
	};
	const Vector3 way = Horizontal(m_Target - inBody.Position());
	const Vector3 view = m_View ? Horizontal(*m_View - inBody.Position()) : Vector3::Zero();
	if (m_HasTarget && way.Length() >= ARRIVED)
	{
		const float turn = turnTo(way);
		// Looks first where it goes, and does not run past it.
		m_Wish.Move.Y = std::abs(turn) < 45.0f ? std::min(1.0f, way.Length()) : 0.0f;
	}
	else if (view.Length() > 0.05f)
	{
		turnTo(view);
		const float up = m_View->Y - inBody.Position().Y - EYE_HEIGHT;
		m_Wish.Pitch = std::clamp(std::atan2(up, view.Length()) * engine::RADIANS_TO_DEGREES, LOWEST_LOOK, 0.0f);
	}
	return m_Wish;
}

void ScriptedClient::Connected(engine::Connection&)
{
	engine::Log::Information("Connected");
}

void ScriptedClient::ConnectRefused(const engine::EndPoint&, const engine::TokenHandle& inToken)
{
	LogEnd("Refused", inToken);
	OnEnded();
}

void ScriptedClient::ConnectFailed(const engine::EndPoint& inEndPoint)
{
	engine::Log::Warning("Nobody answers at " + inEndPoint.ToString());
	OnEnded();
}

void ScriptedClient::Disconnected(engine::Connection& inServer)
{
	LogEnd("Disconnected", inServer.DisconnectToken());
	OnEnded();
}

void ScriptedClient::ControlOfEntityGained(engine::NetEntity& inEntity)
{
	if (inEntity.State<IB_PlayerState>() != nullptr)
	{
		m_Entity = inEntity;
		engine::Log::Information("Controls " + inEntity.ToString());
	}
}

void ScriptedClient::ControlOfEntityLost(engine::NetEntity& inEntity)
{
	if (m_Entity == &inEntity)
	{
		m_Entity = nullptr;
	}
}

void ScriptedClient::OnEvent(CHS_ShowSelectionEvent& inEvent)
{
	const std::array slots = {inEvent.Slot0(), inEvent.Slot1(), inEvent.Slot2(), inEvent.Slot3()};
	std::string offer;
	for (const int slot : slots)
	{
		offer += NameOf(slot) + " ";
	}
	engine::Log::Information("May play " + offer + "and takes " + NameOf(slots[static_cast<std::size_t>(m_Choice)]));
	const auto request = CHS_SelectionRequestEvent::Create(engine::EventTargets::OnlyServer);
	request->SetCharacterIndex(m_Choice);
	engine::Network::Send(request);
}

void ScriptedClient::OnEvent(CHS_ChosenBuildEvent& inEvent)
{
	const auto token = std::dynamic_pointer_cast<const ChosenBuildToken>(inEvent.Data());
	if (token != nullptr && token->IsReady)
	{
		engine::Log::Information(token->Name + " plays " +
		                         std::string(engine::EnumName(token->ClassBuild.PlayerCharacter)));
	}
}
