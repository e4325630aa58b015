#pragma once

#include "engine/core/Component.h"
#include "engine/net/EntityRef.h"
#include "engine/net/NetState.h"
#include "engine/net/ProtocolToken.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{

class CommandReceiver;
class CommandSender;
class Connection;
class NetBehaviour;
class NetCommand;
class NetEvent;
class Replica;

// Makes a scene object exist on all peers. It stands on the root of a template that `EntityTemplates` lists, or on an
// object of a scene that is loaded through the network. In its file it names its state: <NetEntity
// State="B_VanState"/>.
//
// The peer that attaches it owns it: it writes the state, the others follow. The server may give a client control of
// an entity that it owns; the controller queues one command a simulation step and sees the properties meant for it.
class NetEntity final : public Component
{
public:
	NetEntity();
	~NetEntity() override;

	// 0 while detached. Every time it is attached it is another entity to the other peers.
	EntityId Id() const { return m_Id; }
	bool IsAttached() const { return m_Id != 0; }
	// None while detached.
	NetState* State() const { return m_State.Get(); }
	template <class T>
	T* State() const
	{
		return dynamic_cast<T*>(m_State.Get());
	}
	const TokenHandle& AttachToken() const { return m_Token; }

	// --- Roles ---
	bool IsOwner() const { return IsAttached() && m_IsOwner; }
	// This peer has been given it to control, and keeps it for as long as it lives.
	bool IsController() const { return IsAttached() && m_IsController; }
	// This controller's commands are taken right now: the owner may revoke control for a while.
	bool HasControl() const { return IsAttached() && m_HasControl; }
	// This peer is its controller, or owns it and has given it to a client.
	bool IsControlled() const { return IsController() || Controller() != nullptr; }
	bool IsControllerOrOwner() const { return IsController() || IsOwner(); }
	// On the owner: the client that has been given it, also while control is revoked. None elsewhere.
	Connection* Controller() const { return m_Controller.Get(); }
	// On the server: the client that owns it; none for its own.
	Connection* OwningConnection() const { return m_OwningConnection.Get(); }

	// --- For the owner ---
	// Other peers hear of it when the frame publishes. On a peer that runs no network nothing happens.
	void Attach(TokenHandle inToken = nullptr);
	// Gone for the others; they destroy their copies, except those that came with the scene. The object stays here.
	void Detach();
	// On the server.
	void AssignControl(Connection& inClient);
	// Its controller's commands are not taken until it is assigned again; his events are.
	void RevokeControl();
	// While frozen it neither simulates nor publishes.
	bool IsFrozen() const { return m_IsFrozen; }
	void SetFrozen(bool inIsFrozen);

	// --- For the controller ---
	// False as well while nothing comes from the owner.
	bool AcceptsCommands() const;
	// Queues the command that this input belongs to. False when none are taken.
	bool QueueInput(NetObject& inInput);

	// "NetPlayerState 4", for messages.
	std::string ToString() const;

	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(TypeDescription& outType);

	// --- For the layer ---
	struct Birth
	{
		EntityId Id = 0;
		bool IsOwner = false;
		bool HasControl = false;
		Connection* OwningConnection = nullptr;
		TokenHandle Token;
	};
	// Throws a NetError when its state is no registered one.
	const NetType& StateType() const;
	void Begin(const Birth& inBirth);
	void AnnounceAttached();
	void End();
	void SetController(Connection* inClient, bool inHasControl);
	void SetHasControl(bool inHasControl);
	void Simulate();
	void ExecuteCommands();
	void Execute(const Pooled<NetCommand>& inCommand, bool inIsReset);
	void DispatchEvent(NetEvent& inEvent);

	int TemplateId() const { return m_TemplateId; }
	void SetTemplateId(int inId) { m_TemplateId = inId; }
	int SceneIndex() const { return m_SceneIndex; }
	void SetSceneIndex(int inIndex) { m_SceneIndex = inIndex; }
	bool IsAwake() const { return m_IsAwake; }
	Replica& Values() const { return *m_Replica; }
	CommandSender* OutgoingCommands() const { return m_OutgoingCommands.get(); }
	CommandReceiver* IncomingCommands() const { return m_IncomingCommands.get(); }

private:
	template <class Function>
	void ForEachBehaviour(Function inFunction);

	std::string m_StateName; // from the file

	EntityId m_Id = 0;
	int m_TemplateId = 0;  // what it was made from; 0 in a scene
	int m_SceneIndex = -1; // its place among the scene's entities
	bool m_IsAwake = false;
	bool m_IsAnnounced = false;
	bool m_IsOwner = false;
	bool m_IsController = false;
	bool m_HasControl = false;
	bool m_IsFrozen = false;
	Pooled<NetState> m_State;
	TokenHandle m_Token;
	Ref<Connection> m_Controller;
	Ref<Connection> m_OwningConnection;
	std::vector<Ref<NetBehaviour>> m_Behaviours;
	std::unique_ptr<Replica> m_Replica;
	std::unique_ptr<CommandSender> m_OutgoingCommands;
	std::unique_ptr<CommandReceiver> m_IncomingCommands;
};

// Which templates both ends know as entities, by number.
class EntityTemplates
{
public:
	// Throws a NetError when the id or the template is taken. The path is that of data/templates. The server refuses
	// what a client creates unless clients may.
	static void Register(int inId, const std::string& inPath, bool inMayComeFromClients = false);
	static bool MayComeFromClients(int inId);
	// 0 when it is none of them.
	static int IdOf(const std::string& inPath);
	// Empty when there is none.
	static const std::string& PathOf(int inId);
};

} // namespace engine
