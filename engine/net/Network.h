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

// Wrong use of the network by this program.
class NetError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// What the game provides to the network layer. It must be the same on server and clients.
struct NetworkSetup
{
	// Registers the message types. Called at every start, before anything else.
	std::function<void()> EnvironmentSetup{};
	// Called at every end.
	std::function<void()> EnvironmentReset{};
	// The scenes that can be loaded for all peers, and their numbers. Both functions throw for unknown ones.
	std::function<int(const std::string&)> GetSceneIndex{};
	std::function<std::string(int)> GetSceneName{};
	// Class names of listener components. They are created on every peer and survive scene loads.
	std::vector<std::string> GlobalBehaviours{};
};

// The network of this process: a server, a client, or nothing. Starting, connecting and shutting down are asynchronous:
// poll the flags, or use a NetListener.
class Network
{
public:
	// Simulation steps of the replication per second, and server frames.
	static constexpr int STEPS_PER_SECOND = 30;

	static void SetUp(NetworkSetup inSetup);

	// --- Start and end ---
	// Port 0 lets the system choose.
	static void StartServer(const EndPoint& inLocal, int inMaxClients = 128);
	static void StartClient(const EndPoint& inLocal = EndPoint());
	// On a started client. Throws a NetError if none is started, or if it has a connection already.
	static void Connect(const EndPoint& inServer, TokenHandle inToken = nullptr);
	static void Shutdown();

	static bool IsRunning();
	static bool IsServer();    // also false if no network runs
	static bool IsClient();    // connected or not
	static bool IsConnected(); // as a client
	// The local address, with the port that the system chose.
	static EndPoint LocalEndPoint();

	// --- Connections ---
	// Answer within `ConnectRequest`. The token is sent to the client.
	static void Accept(const EndPoint& inClient, TokenHandle inToken = nullptr);
	static void Refuse(const EndPoint& inClient, TokenHandle inToken = nullptr);
	// On a client: the connection to the server, or nullptr.
	static Connection* Server();
	// On the server, in the order in which they connected.
	static std::vector<Connection*> Clients();

	// --- Time ---
	// On the server, the current frame. On a client, the frame that it displays, including the interpolation delay; it
	// never goes back during a connection. 0 without a network.
	static int ServerFrame();

	// --- Events ---
	// Sent with this frame's packets. If this peer is a target itself, it receives the event in the next frame. Does
	// nothing without a network.
	static void Send(const Pooled<NetEvent>& inEvent);

	// --- Entities ---
	// Spawns an object from a registered template. It is attached when the call returns, and owned by this peer.
	static NetEntity& Instantiate(int inTemplateId, TokenHandle inToken = nullptr);
	static NetEntity& Instantiate(const Template& inTemplate, TokenHandle inToken = nullptr);
	static NetEntity& Instantiate(const Template& inTemplate, TokenHandle inToken, const Vector3& inPosition,
	                              const Quaternion& inRotation);
	// Destroys the object on all peers. If it came with the scene, it stays on the other peers.
	static void Destroy(SceneObject& inObject);
	static const std::vector<NetEntity*>& Entities();

	// --- Scenes ---
	// On the server: all peers load the scene, including those that connect later.
	static void LoadScene(const std::string& inName);

	// --- For tests and measurements ---
	// Bytes that the transport has sent since the start, without IP and UDP headers.
	static std::uint64_t BytesSent();
	// Starts with another transport than UDP.
	static void StartWithTransport(std::function<std::unique_ptr<Transport>()> inOpen, bool inIsServer);

	// --- Called in each frame ---
	static void Receive();
	static void Publish();
	// Call it if this process has stalled and won't make up for these seconds. A client then displays the others where
	// they are by now, and a server skips the missed frame numbers.
	static void HandleStall(double inMissedSeconds);
};

} // namespace engine
