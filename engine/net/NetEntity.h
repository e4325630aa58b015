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

// Makes a scene object a network entity, which is replicated to all peers. It belongs on the root of a template
// registered in `EntityTemplates`, or on an object of a scene loaded by `Network::LoadScene`. Data files name its
// state: <NetEntity State="B_VanState"/>.
//
// The peer that attaches it owns it (has authority): it writes the state, and the others follow. The server may give a
// client control of an entity that it owns. The controller queues one command per simulation step, and receives the
// properties meant for it.
class NetEntity final : public Component
{
public:
	NetEntity();
	~NetEntity() override;

	// 0 while detached. It gets a new ID each time it is attached, so the other peers see a new entity.
	EntityId Id() const { return m_Id; }
	bool IsAttached() const { return m_Id != 0; }
	// nullptr while detached.
	NetState* State() const { return m_State.Get(); }
	template <class T>
	T* State() const
	{
		return dynamic_cast<T*>(m_State.Get());
	}
	const TokenHandle& AttachToken() const { return m_Token; }

	// --- Roles ---
	bool IsOwner() const { return IsAttached() && m_IsOwner; }
	// Whether this peer has been given control. Stays true while control is revoked.
	bool IsController() const { return IsAttached() && m_IsController; }
	// Whether the owner accepts this peer's commands now. It may revoke control for a while.
	bool HasControl() const { return IsAttached() && m_HasControl; }
	// Whether this peer is the controller, or the owner that has given control to a client.
	bool IsControlled() const { return IsController() || Controller() != nullptr; }
	bool IsControllerOrOwner() const { return IsController() || IsOwner(); }
	// On the owner: the client that has been given control, even while it is revoked. nullptr on the other peers.
	Connection* Controller() const { return m_Controller.Get(); }
	// On the server: the client that owns it, or nullptr if the server does.
	Connection* OwningConnection() const { return m_OwningConnection.Get(); }

	// --- For the owner ---
	// The other peers are notified with this frame's packets. Does nothing if no network runs.
	void Attach(TokenHandle inToken = nullptr);
	// The other peers destroy their copies, except those that came with the scene. The object itself stays here.
	void Detach();
	// Gives a client control of the entity. Only on the server.
	void AssignControl(Connection& inClient);
	// The controller's commands are ignored until control is assigned again. Its events are still accepted.
	void RevokeControl();
	// A frozen entity is neither simulated nor sent.
	bool IsFrozen() const { return m_IsFrozen; }
	void SetFrozen(bool inIsFrozen);

	// --- For the controller ---
	// False without control, and while nothing arrives from the server.
	bool AcceptsCommands() const;
	// Queues the command that this input belongs to. Returns false if commands are not accepted.
	bool QueueInput(NetObject& inInput);

	// The object's name and the entity's ID, for logs.
	std::string ToString() const;

	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(TypeDescription& outType);

	// --- For engine/net ---
	struct AttachParameters
	{
		EntityId Id = 0;
		bool IsOwner = false;
		bool HasControl = false;
		Connection* OwningConnection = nullptr;
		TokenHandle Token;
	};
	// Throws a NetError if its state is not registered.
	const NetType& StateType() const;
	void Begin(const AttachParameters& inParameters);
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

	std::string m_StateName; // from the data file

	EntityId m_Id = 0;
	int m_TemplateId = 0;  // template ID; 0 for scene entities
	int m_SceneIndex = -1; // index among the scene's entities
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

// Registry of the templates that can be spawned as network entities, by ID. It must be the same on both ends.
class EntityTemplates
{
public:
	// Throws a NetError if the ID or the template is registered already. The path is relative to data/templates. The
	// server rejects spawns by clients unless inMayComeFromClients is set.
	static void Register(int inId, const std::string& inPath, bool inMayComeFromClients = false);
	static bool MayComeFromClients(int inId);
	// Returns 0 if the template is not registered.
	static int IdOf(const std::string& inPath);
	// Returns an empty string if there is none.
	static const std::string& PathOf(int inId);
};

} // namespace engine
