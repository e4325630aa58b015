#include "apps/scripted/ScriptedClient.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/hud/selection/CharacterSelectionHUD.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/control/InputManager_Wrapper.h"
#include "game/server/host/NetGameStateEventListener.h"

#include <array>

using engine::Vector3;

namespace
{

const engine::Registration<ScriptedClient> SCRIPTED_CLIENT_REGISTRATION("ScriptedClient");

constexpr double SECONDS_FOR_THE_SCREEN = 2.0;
constexpr double SECONDS_TO_THINK = 2.0;
constexpr float ARRIVED = 0.25f; // metres
// Mouse steps per degree that is still missing (proportional control). So a turn takes several frames, as with a human
// player.
constexpr float MOUSE_STEPS_PER_DEGREE = 5.0f;
constexpr float FASTEST_HAND = 150.0f; // mouse steps per frame
constexpr float EYES_ABOVE_FEET = 1.62f;
// Presses a key if the direction has at least this component along it, which gives eight directions.
constexpr float WORTH_A_KEY = 0.383f;

Vector3 Horizontal(const Vector3& inVector)
{
	return {inVector.X, 0.0f, inVector.Z};
}

// Returns the first-person camera, or the character itself if it has none.
const engine::SceneObject& EyesOf(const engine::SceneObject& inBody)
{
	const auto* camera = inBody.GetComponentInChildren<engine::Camera>();
	return camera != nullptr ? camera->Holder() : inBody;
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

engine::Task ScriptedClient::WalkTo(Vector3 inPoint)
{
	GoTo(inPoint);
	const std::function<bool()> isThere = [this, inPoint] {
		return Body() != nullptr && Horizontal(inPoint - Body()->Position()).Length() < ARRIVED;
	};
	engine::Until arrived(isThere);
	co_await arrived;
}

void ScriptedClient::TakeControls()
{
	if (InputSystem::InputManager::Instance() == nullptr)
	{
		Holder().AddComponent<InputSystem::InputManager_Wrapper>();
	}
	engine::Input::SetSource(this);
}

void ScriptedClient::Feed(engine::InputFeed& outFeed)
{
	const engine::SceneObject* body = Body();
	const Vector3 way = body != nullptr && m_Target ? Horizontal(*m_Target - body->Position()) : Vector3::Zero();
	const bool isWalking = way.Length() >= ARRIVED;
	if (body != nullptr && (m_View || isWalking))
	{
		const Vector3 ahead = body->Position() + way.Normalized() * 10.0f + Vector3(0.0f, EYES_ABOVE_FEET, 0.0f);
		outFeed.MoveMouse(m_Pointer, MouseWayTo(*body, m_View.value_or(ahead)));
	}
	else
	{
		outFeed.MoveMouse(m_Pointer, {});
	}
	if (!m_Text.empty())
	{
		outFeed.TypeText(std::exchange(m_Text, {}));
	}
	Walk(body, isWalking ? way.Normalized() : Vector3::Zero());
	for (const auto& [key, isHeld] : m_Keys)
	{
		// A player who leaves a match while firing must not click in the menu.
		const bool isMouse = key == engine::KeyCode::MouseLeft;
		outFeed.SetKey(key, (isHeld && (!isMouse || body != nullptr)) || (isMouse && m_IsPressing));
	}
}

// --- Menus ---

ScriptedClient::Wanted ScriptedClient::IsAt(std::string inPath)
{
	return [path = std::move(inPath)](const engine::SceneObject& inObject) {
		const engine::SceneObject* object = &inObject;
		std::string_view rest = path;
		while (object != nullptr)
		{
			const std::size_t slash = rest.rfind('/');
			if (object->Name() != rest.substr(slash + 1)) // 0 if there is no slash
			{
				return false;
			}
			if (slash == std::string_view::npos)
			{
				return true;
			}
			rest = rest.substr(0, slash);
			object = object->Parent();
		}
		return false;
	};
}

const engine::Selectable* ScriptedClient::FindPressable(const Wanted& inWanted)
{
	for (const engine::Selectable* thing : engine::Selectable::AllRunning())
	{
		if (inWanted(thing->Holder()) && thing->CanInteract() && thing->IsClickable())
		{
			return thing;
		}
	}
	return nullptr;
}

engine::Task ScriptedClient::Press(Wanted inWanted, double inPatience)
{
	const double end = engine::Time::Now() + inPatience;
	const auto canPress = [inWanted] { return !engine::UiManager::AreClicksDisabled() && CanPress(inWanted); };
	engine::Until isThere([canPress, end] { return canPress() || engine::Time::Now() > end; });
	co_await isThere;
	if (m_SecondsToLook > 0.0)
	{
		co_await engine::Seconds(m_SecondsToLook);
	}
	// An element that is still sliding into place would be missed, and may be covered for a moment.
	constexpr int FRAMES_TO_AIM = 3;
	constexpr double SECONDS_TO_SLIDE = 1.0;
	engine::Vector2 place;
	const double slideEnd = engine::Time::Now() + SECONDS_TO_SLIDE;
	for (int still = 0; still < FRAMES_TO_AIM && (canPress() || engine::Time::Now() < slideEnd);)
	{
		if (canPress())
		{
			const engine::Vector2 now = FindPressable(inWanted)->ScreenArea().Center();
			still = (now - place).Length() < 1.0f ? still + 1 : 0;
			place = now;
		}
		co_await engine::NextFrame();
	}
	if (!canPress())
	{
		co_return;
	}
	++m_Presses;
	co_await PressAt(place);
}

engine::Task ScriptedClient::Tap()
{
	return PressAt(
	    {static_cast<float>(engine::Screen::Width()) / 2.0f, static_cast<float>(engine::Screen::Height()) / 2.0f});
}

engine::Task ScriptedClient::PressAt(engine::Vector2 inPlace)
{
	m_Pointer = inPlace;
	// Leave time between moving, pressing and releasing.
	co_await engine::Seconds(0.1);
	m_IsPressing = true;
	co_await engine::Seconds(0.1);
	m_IsPressing = false;
	co_await engine::Seconds(0.1);
}

engine::Task ScriptedClient::Write(std::string inText)
{
	m_Text = std::move(inText);
	co_await engine::Seconds(0.2);
}

void ScriptedClient::Walk(const engine::SceneObject* inBody, const Vector3& inDirection)
{
	const Vector3 way = inBody != nullptr ? inBody->Rotation().Inverse() * inDirection : Vector3::Zero();
	Set(engine::KeyCode::W, way.Z > WORTH_A_KEY);
	Set(engine::KeyCode::S, way.Z < -WORTH_A_KEY);
	Set(engine::KeyCode::D, way.X > WORTH_A_KEY);
	Set(engine::KeyCode::A, way.X < -WORTH_A_KEY);
}

engine::Vector2 ScriptedClient::MouseWayTo(const engine::SceneObject& inBody, const Vector3& inPoint)
{
	const engine::SceneObject& eyes = EyesOf(inBody);
	const Vector3 wanted = engine::Quaternion::LookRotation(inPoint - eyes.Position()).Euler();
	const Vector3 actual = eyes.Euler();
	const engine::Vector2 turn = {engine::DeltaAngle(actual.Y, wanted.Y), engine::DeltaAngle(actual.X, wanted.X)};
	const engine::Vector2 way = turn * MOUSE_STEPS_PER_DEGREE;
	return way.Length() > FASTEST_HAND ? way * (FASTEST_HAND / way.Length()) : way;
}

bool ScriptedClient::IsAimedAt(const Vector3& inPoint, float inMetres) const
{
	const engine::SceneObject* body = Body();
	if (body == nullptr)
	{
		return false;
	}
	const engine::SceneObject& eyes = EyesOf(*body);
	const Vector3 way = inPoint - eyes.Position();
	const float ahead = engine::Dot(way, eyes.Forward());
	return ahead > 0.0f && engine::Distance(way, eyes.Forward() * ahead) < inMetres;
}

void ScriptedClient::ConnectRefused(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken)
{
	ConnectionLog::ConnectRefused(inEndPoint, inToken);
	OnEnded();
}

void ScriptedClient::ConnectFailed(const engine::EndPoint& inEndPoint)
{
	ConnectionLog::ConnectFailed(inEndPoint);
	OnEnded();
}

void ScriptedClient::Disconnected(engine::Connection& inServer)
{
	ConnectionLog::Disconnected(inServer);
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

const PlayerToken* ScriptedClient::Build() const
{
	return m_Entity != nullptr ? dynamic_cast<const PlayerToken*>(m_Entity->AttachToken().get()) : nullptr;
}

void ScriptedClient::OnEvent(CHS_ShowSelectionEvent& inEvent)
{
	const std::array slots = {inEvent.Slot0(), inEvent.Slot1(), inEvent.Slot2(), inEvent.Slot3()};
	std::string offer;
	for (const int slot : slots)
	{
		offer += NameOf(slot) + " ";
	}
	offer.pop_back();
	engine::Log::Information("May play " + offer);
	if (m_Choice >= 0)
	{
		StartTask(ChooseCharacter());
	}
}

engine::Task ScriptedClient::ChooseCharacter()
{
	const auto hasScreen = [] { return engine::FindComponent<CharacterSelectionHUD>() != nullptr; };
	engine::Until isThere([hasScreen, patience = engine::Time::Now() + SECONDS_FOR_THE_SCREEN] {
		return hasScreen() || engine::Time::Now() > patience;
	});
	co_await isThere;
	if (!hasScreen())
	{
		NetGameStateEventListener::SendRequestEvent(m_Choice);
		co_return;
	}
	// New players have only one character, which is already selected.
	co_await Press("Builds/Card" + std::to_string(m_Choice), SECONDS_FOR_THE_SCREEN);
	co_await engine::Seconds(SECONDS_TO_THINK);
	co_await Press("Frame/Select", SECONDS_FOR_THE_SCREEN);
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
