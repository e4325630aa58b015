#pragma once

#include "engine/core/Event.h"
#include "engine/input/InputSource.h"
#include "game/net/schema/EventListeners.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

struct PlayerToken;

namespace engine
{
class NetEntity;
class Selectable;
} // namespace engine

// Plays without a human: presses the menus' buttons, joins a server, chooses a character, and moves it with keys and
// mouse as its user says.
//
//     client.TakeControls();
//     client.Join(server, token);
//     co_await client.WalkTo({3, 0, 8});
//     client.Hold(engine::KeyCode::E);
class ScriptedClient final : public GlobalEventListener, public engine::InputSource
{
public:
	// Refused, not reached, or no longer connected.
	engine::Event<> OnEnded;

	// From now on nobody else's keys count in this process.
	void TakeControls();
	// On a process whose network runs as a client.
	void Join(const engine::EndPoint& inServer, engine::TokenHandle inToken);
	// Which of the offered characters it takes, 0 to 3; below 0 it leaves that to somebody else.
	void SetChoice(int inSlot) { m_Choice = inSlot; }

	// Waits for a body, and ends when that stands there. It stays until it is sent elsewhere.
	engine::Task WalkTo(engine::Vector3 inPoint);
	// The same without waiting.
	void GoTo(const engine::Vector3& inPoint) { m_Target = inPoint; }
	void Stop() { m_Target.reset(); }
	// Also while it walks; without such a point it looks where it goes.
	void LookAt(const std::optional<engine::Vector3>& inPoint) { m_View = inPoint; }
	// Whether a shot would pass that near to the point.
	bool IsAimedAt(const engine::Vector3& inPoint, float inMetres) const;
	void Hold(engine::KeyCode inKey) { m_Keys[inKey] = true; }
	void Release(engine::KeyCode inKey) { m_Keys[inKey] = false; }
	void Set(engine::KeyCode inKey, bool inIsHeld) { m_Keys[inKey] = inIsHeld; }

	// --- At the screens ---
	using Wanted = std::function<bool(const engine::SceneObject&)>;
	// Waits until such a thing can be pressed where it stands, at most so long, and presses it with the mouse.
	engine::Task Press(Wanted inWanted, double inPatience = 1e9);
	// By its name, or by the end of its path, as "Tabs/Primary".
	engine::Task Press(std::string inPath, double inPatience = 1e9)
	{
		return Press(IsAt(std::move(inPath)), inPatience);
	}
	int Presses() const { return m_Presses; }
	// So long he looks at what he is about to press.
	void SetSecondsToLook(double inSeconds) { m_SecondsToLook = inSeconds; }
	// In the middle of the screen, whatever is there.
	engine::Task Tap();
	engine::Task Write(std::string inText);
	// Whether a press would reach it now.
	static bool CanPress(const Wanted& inWanted) { return FindPressable(inWanted) != nullptr; }
	static bool CanPress(std::string inPath) { return CanPress(IsAt(std::move(inPath))); }
	static Wanted IsAt(std::string inPath);

	// None before the server has given it one.
	engine::NetEntity* Entity() const { return m_Entity.Get(); }
	engine::SceneObject* Body() const;
	// Whom he plays, with what. None before he does.
	const PlayerToken* Build() const;

	void Feed(engine::InputFeed& outFeed) override;

	void Connected(engine::Connection& inServer) override;
	void ConnectRefused(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void ConnectFailed(const engine::EndPoint& inEndPoint) override;
	void Disconnected(engine::Connection& inServer) override;
	void ControlOfEntityGained(engine::NetEntity& inEntity) override;
	void OnEvent(CHS_ShowSelectionEvent& inEvent) override;
	void OnEvent(CHS_ChosenBuildEvent& inEvent) override;

private:
	engine::Task PressAt(engine::Vector2 inPlace);
	// With the buttons of the screen. A test may have none.
	engine::Task ChooseCharacter();
	void Walk(const engine::SceneObject* inBody, const engine::Vector3& inDirection);
	static engine::Vector2 MouseWayTo(const engine::SceneObject& inBody, const engine::Vector3& inPoint);
	static const engine::Selectable* FindPressable(const Wanted& inWanted);

	int m_Choice = 0;
	engine::Ref<engine::NetEntity> m_Entity;
	std::optional<engine::Vector3> m_Target;
	std::optional<engine::Vector3> m_View;
	std::map<engine::KeyCode, bool> m_Keys{{engine::KeyCode::MouseLeft, false}};
	engine::Vector2 m_Pointer; // the mouse on the screen
	bool m_IsPressing = false; // something there
	int m_Presses = 0;
	double m_SecondsToLook = 0.0;
	std::string m_Text; // to be written
};
