#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/Connection.h"
#include "engine/net/NetBehaviour.h"
#include "engine/net/NetListener.h"
#include "engine/net/Network.h"

#include "tests/support/Processes.h"

#include <functional>
#include <string>
#include <vector>

// A small protocol, entity and scene, to test the network layer without the game.

struct SampleToken final : engine::ProtocolToken
{
	SampleToken() = default;
	explicit SampleToken(std::string inText) : Text(std::move(inText)) {}
	void Read(engine::BitReader& inPacket) override { Text = inPacket.ReadUtf8(); }
	void Write(engine::BitWriter& outPacket) const override { outPacket.WriteUtf8(Text); }

	static std::string TextOf(const engine::TokenHandle& inToken);

	std::string Text;
};

class SampleState final : public engine::NetState
{
public:
	SampleState() : engine::NetState(Meta()) {}
	static const engine::NetType& Meta();

	enum Properties
	{
		POSITION, // interpolated, everyone
		YAW,      // interpolated angle, proxies only
		HEALTH,   // everyone
		IS_DEAD,
		NAME,
		SECRET, // controller only
		BADGE,  // a token
		PLACE,  // the object's transform, everyone
		CROUCH, // an animator parameter, proxies only
		AIM     // a rotation, everyone
	};
};

class SampleInput final : public engine::NetObject
{
public:
	SampleInput() : engine::NetObject(Meta()) {}
	static const engine::NetType& Meta();
};

class SampleCommand final : public engine::NetCommand
{
public:
	SampleCommand() : engine::NetCommand(Meta()) {}
	static const engine::NetType& Meta();
};

// Event that any peer may raise. Refers to an entity of the sender, and to any other one.
class SampleEvent final : public engine::NetEvent
{
public:
	SampleEvent() : engine::NetEvent(Meta()) {}
	static const engine::NetType& Meta();

	enum Properties
	{
		TEXT,
		SOURCE,
		TARGET,
		NUMBER
	};
	static engine::Pooled<SampleEvent> Create(engine::EventTargets inTargets, const std::string& inText,
	                                          engine::Reliability inReliability = engine::Reliability::ReliableOrdered);
};

// Event that only the server may raise.
class SampleNews final : public engine::NetEvent
{
public:
	SampleNews() : engine::NetEvent(Meta()) {}
	static const engine::NetType& Meta();
};

// Walks in a circle around the origin on its owner, queues commands on its controller, and records what it is notified
// of.
class SampleWalker final : public engine::NetBehaviour
{
public:
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;
	void SimulateController() override;
	void ControlGained() override { Notes.emplace_back("control gained"); }
	void ControlLost() override { Notes.emplace_back("control lost"); }
	void ExecuteCommand(engine::NetCommand& inCommand, bool inIsReset) override;
	void HandleEvent(SampleEvent& inEvent);

	SampleState* State() const { return Entity().State<SampleState>(); }

	bool IsWalking = true;
	bool QueuesCommands = true;
	std::vector<std::string> Notes;
	int Executed = 0; // commands executed as the owner
	int Answered = 0; // results received as the controller
	float LastInput = 0.0f;
	int LastCommandFrame = 0;
	float Angle = 0.0f;

private:
	void NoteHealth() { Notes.push_back("health " + std::to_string(State()->Integer(SampleState::HEALTH))); }
	void NoteDeath();
};

// Accepts all clients except "stranger" and "nobody", and records what it is notified of.
class SampleListener final : public engine::NetListener
{
public:
	void StartBegin() override;
	void ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void ConnectRefused(const engine::EndPoint&, const engine::TokenHandle& inToken) override;
	void ConnectFailed(const engine::EndPoint&) override { Notes.emplace_back("connect failed"); }
	void Connected(engine::Connection& inConnection) override;
	void Disconnected(engine::Connection& inConnection) override;
	void SceneLoadLocalDone(const std::string& inScene) override { Notes.push_back("loaded " + inScene); }
	void SceneLoadRemoteDone(engine::Connection& inClient) override;
	void HandleEvent(const engine::NetEvent& inEvent);

	static SampleListener& Get();
	bool Has(const std::string& inNote) const;
	int Count(const std::string& inNote) const;

	std::vector<std::string> Notes;
	std::function<void(const engine::NetEvent&)> OnEvent;
};

// Server and clients for the parts of a test, see LocalNetwork.h.
namespace SampleNetwork
{

constexpr int WALKER = 1;  // template ID; only servers may create it
constexpr int MISSILE = 2; // clients may create it, too

// Registers only the sample protocol, and creates a data folder with its templates and the scenes "Yard" (two walkers)
// and "Field" (one).
void SetUp();
void Connect(const Board& inBoard, const std::string& inName, const std::string& inPortKey = "port");

SampleWalker* FindWalker(const std::string& inTokenText);

} // namespace SampleNetwork
