#pragma once

#include "game/defs/characters/PlayerCharacter.h"

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}
namespace engine
{
class SceneObject;
} // namespace engine
class BasicBrain;
struct BotHolder;
struct ClassBuild;
struct ClientHolder;

// What the server knows of a player or a bot, for rules that are the same for both. Keep it no longer than a frame.
struct Participant
{
	std::string Id; // a player's backend ID, or the ID of a bot's brain
	std::string Name;
	int IconId = 0;
	MultiplayerDefs::Side Side{}; // `NoSide` for players who are still joining
	PlayerDefs::PlayerCharacter Character{};
	const ClassBuild* Build = nullptr;    // nullptr for players who are still joining
	engine::SceneObject* Body = nullptr;  // nullptr until the character exists
	const ClientHolder* Client = nullptr; // nullptr for bots

	Participant(); // unknown
	explicit Participant(const ClientHolder& inClient);
	explicit Participant(const BotHolder& inBot);
	static Participant Of(const engine::SceneObject* inBody);
	static Participant Of(const BasicBrain* inBrain);
	// The players, then the bots.
	static std::vector<Participant> All();

	bool IsKnown() const { return Client != nullptr || !Id.empty(); }
};
