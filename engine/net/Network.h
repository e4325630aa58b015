#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/net/EndPoint.h"
#include "engine/net/NetEvent.h"
#include "engine/net/ProtocolToken.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine
{

class Connection;
class NetEntity;
class SceneObject;
class Template;
class Transport;

// A rule of the network broken by this program itself.
class NetError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// What the game brings to the network, the same on server and clients.
struct NetworkSetup
{
	// Registers the message types; runs at every start, before anything else.
	std::function<void()> EnvironmentSetup{};
	// At every end.
	std::function<void()> EnvironmentReset{};
	// The scenes that may be loaded for all peers. Both throw for what they do not know.
	std::function<int(const std::string&)> GetSceneIndex{};
	std::function<std::string(int)> GetSceneName{};
	// Listener components, by class name, that the layer creates on every peer and keeps through scene loads.
	std::vector<std::string> GlobalBehaviours{};
};

// The network of this process: one server or one client, or none at all. Starting, connecting and shutting down are
// only ordered by the calls; watch the flags, or listen.
class Network
{
public:
	// Steps of the replication, and server frames, a second.
	static constexpr int STEPS_PER_SECOND = 30;

	static void SetUp(NetworkSetup inSetup);

	// --- Life ---
	// Port 0 lets the system choose.
	static void StartServer(const EndPoint& inLocal, int inMaxClients = 128);
	static void StartClient(const EndPoint& inLocal = {});
	// On a started client. Throws a NetError when none is started, or when it has a connection already.
	static void Connect(const EndPoint& inServer, TokenHandle inToken = nullptr);
	static void Shutdown();

	static bool IsRunning();
	static bool IsServer();    // false also when nothing runs
	static bool IsClient();    // connected or not
	static bool IsConnected(); // as a client
	// Where it listens, with the port that the system chose.
	static EndPoint LocalEndPoint();

	// --- Connections ---
	// Within `ConnectRequest`. The token goes back to the client.
	static void Accept(const EndPoint& inClient, TokenHandle inToken = nullptr);
	static void Refuse(const EndPoint& inClient, TokenHandle inToken = nullptr);
	// On a client; none while not connected.
	static Connection* Server();
	// On the server, in the order of their connecting.
	static std::vector<Connection*> Clients();

	// --- Time ---
	// On the server the present frame. On a client the frame that it draws, interpolation delay included; it never goes
	// back during a connection. 0 without a network.
	static int ServerFrame();

	// --- Events ---
	// Reaches its targets with this frame's publishing; this peer itself, when it is one of them, in the next frame.
	// Nothing happens without a network.
	static void Send(const Pooled<NetEvent>& inEvent);

	// --- Entities ---
	// A new object from a listed template, attached when the call returns; this peer owns it.
	static NetEntity& Instantiate(int inTemplateId, TokenHandle inToken = nullptr);
	static NetEntity& Instantiate(const Template& inTemplate, TokenHandle inToken = nullptr);
	static NetEntity& Instantiate(const Template& inTemplate, TokenHandle inToken, const Vector3& inPosition,
	                              const Quaternion& inRotation);
	// The object is destroyed on all peers.
	static void Destroy(SceneObject& inObject);
	static const std::vector<NetEntity*>& Entities();

	// --- Scenes ---
	// On the server: every peer goes there, later ones as well.
	static void LoadScene(const std::string& inName);

	// --- For tests and measurements ---
	// Since the start, all that the transport handed to the network.
	static std::uint64_t BytesSent();
	// Starts with another carrier of packets than UDP.
	static void StartWithTransport(std::function<std::unique_ptr<Transport>()> inOpen, bool inIsServer);

	// --- For the frame alone ---
	static void Receive();
	static void Publish();
	// This process has stood still, and won't make up for all of that: a client then sees the others where they are by
	// now.
	static void HandleStall();
};

} // namespace engine
