#pragma once

#include "engine/core/Event.h"
#include "engine/input/InputSource.h"
#include "game/server/diagnostics/ConnectionLog.h"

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

// Scripted client (UI automation, bot player): presses menu buttons, joins a server, chooses a character, and moves it
// by simulated keyboard and mouse input, as its caller says.
//
//     client.TakeControls();
//     client.Join(server, token);
//     co_await client.WalkTo({3, 0, 8});
//     client.Hold(engine::KeyCode::E);
class ScriptedClient final : public ConnectionLog, public engine::InputSource
{
public:
	// Raised when the server refuses the client, can't be reached, or the connection ends.
	engine::Event<> OnEnded;

	// Replaces all other input devices of this process.
	void TakeControls();
	// The process's network must run as a client.
	void Join(const engine::EndPoint& inServer, engine::TokenHandle inToken);
	// Index of the offered character to choose, 0 to 3. If it is negative, the client doesn't choose.
	void SetChoice(int inSlot) { m_Choice = inSlot; }

	// Waits for the character to spawn and to reach the point. It stays there until the next target.
	engine::Task WalkTo(engine::Vector3 inPoint);
	// Starts walking without waiting.
	void GoTo(const engine::Vector3& inPoint) { m_Target = inPoint; }
	void Stop() { m_Target.reset(); }
	// Also applies while walking. Without a point, the character looks where it walks.
	void LookAt(const std::optional<engine::Vector3>& inPoint) { m_View = inPoint; }
	// Whether a shot would pass the point within this distance.
	bool IsAimedAt(const engine::Vector3& inPoint, float inMetres) const;
	void Hold(engine::KeyCode inKey) { m_Keys[inKey] = true; }
	void Release(engine::KeyCode inKey) { m_Keys[inKey] = false; }
	void Set(engine::KeyCode inKey, bool inIsHeld) { m_Keys[inKey] = inIsHeld; }

	// --- Menus ---
	using Wanted = std::function<bool(const engine::SceneObject&)>;
	// Waits until a matching element can be clicked and stands still, then clicks on it. Gives up after inPatience
	// seconds.
	engine::Task Press(Wanted inWanted, double inPatience = 1e9);
	// Finds the element by its name or the end of its path, as in "Tabs/Primary".
	engine::Task Press(std::string inPath, double inPatience = 1e9)
	{
		return Press(IsAt(std::move(inPath)), inPatience);
	}
	int Presses() const { return m_Presses; }
	// Delay before each click, so that screenshots show the screen.
	void SetSecondsToLook(double inSeconds) { m_SecondsToLook = inSeconds; }
	// Clicks in the middle of the screen.
	engine::Task Tap();
	engine::Task Write(std::string inText);
	// Whether a click would reach a matching element now.
	static bool CanPress(const Wanted& inWanted) { return FindPressable(inWanted) != nullptr; }
	static bool CanPress(std::string inPath) { return CanPress(IsAt(std::move(inPath))); }
	static Wanted IsAt(std::string inPath);

	// Returns nullptr before the server has given the client control of one.
	engine::NetEntity* Entity() const { return m_Entity.Get(); }
	engine::SceneObject* Body() const;
	// Character and equipment in the current match. Returns nullptr before the player has spawned.
	const PlayerToken* Build() const;

	void Feed(engine::InputFeed& outFeed) override;

	void ConnectRefused(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void ConnectFailed(const engine::EndPoint& inEndPoint) override;
	void Disconnected(engine::Connection& inServer) override;
	void ControlOfEntityGained(engine::NetEntity& inEntity) override;
	void OnEvent(CHS_ShowSelectionEvent& inEvent) override;
	void OnEvent(CHS_ChosenBuildEvent& inEvent) override;

private:
	engine::Task PressAt(engine::Vector2 inPlace);
	// Uses the selection screen. Without one, as in tests, it sends the choice directly.
	engine::Task ChooseCharacter();
	void Walk(const engine::SceneObject* inBody, const engine::Vector3& inDirection);
	static engine::Vector2 MouseWayTo(const engine::SceneObject& inBody, const engine::Vector3& inPoint);
	static const engine::Selectable* FindPressable(const Wanted& inWanted);

	int m_Choice = 0;
	engine::Ref<engine::NetEntity> m_Entity;
	std::optional<engine::Vector3> m_Target;
	std::optional<engine::Vector3> m_View;
	std::map<engine::KeyCode, bool> m_Keys{{engine::KeyCode::MouseLeft, false}};
	engine::Vector2 m_Pointer; // mouse position on the screen
	bool m_IsPressing = false; // the left mouse button, on the screen
	int m_Presses = 0;
	double m_SecondsToLook = 0.0;
	std::string m_Text; // text to type in the next frame
};
