#include "engine/net/NetEntity.h"

#include "engine/core/ComponentScheduler.h"
#include "engine/core/Fields.h"
#include "engine/net/CommandQueue.h"
#include "engine/net/Connection.h"
#include "engine/net/EntityRegistry.h"
#include "engine/net/NetBehaviour.h"
#include "engine/net/NetEvent.h"
#include "engine/net/NetListener.h"
#include "engine/net/Network.h"
#include "engine/net/Replica.h"
#include "engine/net/Session.h"

#include <algorithm>

namespace engine
{

namespace
{

const Registration<NetEntity> NET_ENTITY_REGISTRATION("NetEntity");

struct ListedTemplate
{
	int Id;
	std::string Path;
	bool MayComeFromClients;
};

std::vector<ListedTemplate>& Listed()
{
	static std::vector<ListedTemplate> listed;
	return listed;
}

template <class Matches>
const ListedTemplate* FindListed(Matches inMatches)
{
	const auto found = std::find_if(Listed().begin(), Listed().end(), inMatches);
	return found != Listed().end() ? &*found : nullptr;
}

} // namespace

void NetEntity::Describe(TypeDescription& outType)
{
	outType.Field("State", &NetEntity::m_StateName);
}

NetEntity::NetEntity() = default;

NetEntity::~NetEntity()
{
	// HandleDestroyed is not called for an object that was never active.
	if (IsAttached())
	{
		if (Session* session = Session::Get())
		{
			session->Entities().QueueDespawn(*this);
		}
		EntityRegistry::Remove(*this);
	}
}

template <class Function>
void NetEntity::ForEachBehaviour(Function inFunction)
{
	// A behaviour may detach the entity, which clears the list.
	for (std::size_t i = 0; i < m_Behaviours.size(); ++i)
	{
		if (NetBehaviour* behaviour = m_Behaviours[i].Get())
		{
			ComponentScheduler::Guard(*behaviour, [&] { inFunction(*behaviour); });
		}
	}
}

const NetType& NetEntity::StateType() const
{
	const NetType* type = NetTypes::Find(std::string_view(m_StateName));
	if (type == nullptr || type->GetKind() != NetType::Kind::State)
	{
		throw NetError(Holder().Name() + " has no registered state: '" + m_StateName + "'");
	}
	return *type;
}

void NetEntity::Begin(const AttachParameters& inParameters)
{
	m_State = Pooled<NetState>::Take(StateType());
	m_Replica = std::make_unique<Replica>(*m_State);
	m_Id = inParameters.Id;
	m_IsOwner = inParameters.IsOwner;
	m_IsController = inParameters.HasControl;
	m_HasControl = inParameters.HasControl;
	m_OwningConnection = inParameters.OwningConnection;
	m_Token = inParameters.Token;
	m_IsFrozen = false;
	m_Behaviours.clear();
	for (NetBehaviour* behaviour : Holder().GetComponents<NetBehaviour>())
	{
		m_Behaviours.emplace_back(behaviour);
	}
	EntityRegistry::Add(*this);
	ForEachBehaviour([](NetBehaviour& inBehaviour) { inBehaviour.Initialized(); });
}

void NetEntity::AnnounceAttached()
{
	m_IsAnnounced = true;
	ForEachBehaviour([](NetBehaviour& inBehaviour) { inBehaviour.Attached(); });
	NetListener::ForEach([&](NetListener& inListener) { inListener.EntityAttached(*this); });
	if (HasControl())
	{
		m_HasControl = false;
		SetHasControl(true);
	}
}

void NetEntity::End()
{
	// An entity may be spawned and removed by the packets of a single frame, before it was announced.
	if (std::exchange(m_IsAnnounced, false))
	{
		ForEachBehaviour([](NetBehaviour& inBehaviour) { inBehaviour.Detached(); });
		NetListener::ForEach([&](NetListener& inListener) { inListener.EntityDetached(*this); });
	}
	EntityRegistry::Remove(*this);
	m_Id = 0;
	m_IsController = false;
	m_HasControl = false;
	m_Controller = nullptr;
	m_OwningConnection = nullptr;
	m_Token = nullptr;
	m_Replica = nullptr;
	m_State = nullptr;
	m_OutgoingCommands = nullptr;
	m_IncomingCommands = nullptr;
	m_Behaviours.clear();
}

void NetEntity::Attach(TokenHandle inToken)
{
	if (Session* session = Session::Get(); session != nullptr && !IsAttached())
	{
		session->Entities().Attach(*this, std::move(inToken));
	}
}

void NetEntity::Detach()
{
	if (Session* session = Session::Get(); session != nullptr && IsAttached())
	{
		session->Entities().Detach(*this);
	}
}

void NetEntity::AssignControl(Connection& inClient)
{
	if (Session* session = Session::Get(); session != nullptr && IsOwner())
	{
		session->Entities().SetController(*this, &inClient, true);
	}
}

void NetEntity::RevokeControl()
{
	if (Session* session = Session::Get(); session != nullptr && IsOwner())
	{
		session->Entities().SetController(*this, Controller(), false);
	}
}

void NetEntity::SetController(Connection* inClient, bool inHasControl)
{
	m_Controller = inClient;
	m_IncomingCommands = inHasControl ? std::make_unique<CommandReceiver>() : nullptr;
}

void NetEntity::SetHasControl(bool inHasControl)
{
	if (m_HasControl == inHasControl)
	{
		return;
	}
	m_HasControl = inHasControl;
	m_IsController |= inHasControl;
	m_OutgoingCommands = inHasControl ? std::make_unique<CommandSender>() : nullptr;
	ForEachBehaviour(
	    [&](NetBehaviour& inBehaviour) { inHasControl ? inBehaviour.ControlGained() : inBehaviour.ControlLost(); });
	NetListener::ForEach([&](NetListener& inListener) {
		inHasControl ? inListener.ControlOfEntityGained(*this) : inListener.ControlOfEntityLost(*this);
	});
}

void NetEntity::SetFrozen(bool inIsFrozen)
{
	if (!IsAttached() || m_IsFrozen == inIsFrozen)
	{
		return;
	}
	m_IsFrozen = inIsFrozen;
	NetListener::ForEach(
	    [&](NetListener& inListener) { inIsFrozen ? inListener.EntityFrozen(*this) : inListener.EntityThawed(*this); });
}

bool NetEntity::AcceptsCommands() const
{
	const Session* session = Session::Get();
	return session != nullptr && m_OutgoingCommands != nullptr && !session->IsServerSilent();
}

bool NetEntity::QueueInput(NetObject& inInput)
{
	if (!AcceptsCommands())
	{
		return false;
	}
	const Pooled<NetCommand> command(static_cast<NetCommand&>(inInput.Root()));
	command->SetServerFrame(Session::Get()->ServerFrame());
	m_OutgoingCommands->Queue(command);
	return true;
}

void NetEntity::Simulate()
{
	if (m_IsFrozen || !m_IsAwake)
	{
		return;
	}
	if (m_IsOwner)
	{
		ForEachBehaviour([](NetBehaviour& inBehaviour) { inBehaviour.SimulateOwner(); });
	}
	if (HasControl())
	{
		ForEachBehaviour([](NetBehaviour& inBehaviour) { inBehaviour.SimulateController(); });
	}
}

void NetEntity::ExecuteCommands()
{
	if (m_IncomingCommands == nullptr || m_IsFrozen)
	{
		return;
	}
	const auto due = m_IncomingCommands->TakeDue();
	for (const Pooled<NetCommand>& command : due)
	{
		if (!command)
		{
			break;
		}
		Execute(command, false);
		// Executing it may have revoked control.
		if (m_IncomingCommands != nullptr)
		{
			m_IncomingCommands->SetExecuted(command);
		}
	}
	if (!due.front())
	{
		ForEachBehaviour([](NetBehaviour& inBehaviour) { inBehaviour.MissingCommand(); });
	}
}

void NetEntity::Execute(const Pooled<NetCommand>& inCommand, bool inIsReset)
{
	ForEachBehaviour([&](NetBehaviour& inBehaviour) { inBehaviour.ExecuteCommand(*inCommand, inIsReset); });
}

void NetEntity::DispatchEvent(NetEvent& inEvent)
{
	ForEachBehaviour([&](NetBehaviour& inBehaviour) { inEvent.Type().Dispatch(inEvent, inBehaviour); });
}

std::string NetEntity::ToString() const
{
	return Holder().Name() + " " + std::to_string(m_Id);
}

void NetEntity::HandleCreated()
{
	m_IsAwake = true;
	if (Session* session = Session::Get(); session != nullptr && m_SceneIndex >= 0)
	{
		session->Scenes().HandleAwake(*this);
	}
}

void NetEntity::HandleDestroyed()
{
	Detach();
}

NetEntity& NetBehaviour::Entity() const
{
	if (!m_Entity)
	{
		m_Entity = GetComponent<NetEntity>();
	}
	if (!m_Entity)
	{
		throw NetError(Holder().Name() + " has a network behaviour but no NetEntity");
	}
	return *m_Entity;
}

void EntityTemplates::Register(int inId, const std::string& inPath, bool inMayComeFromClients)
{
	if (inId <= 0 || inId > 0xFFFF || !PathOf(inId).empty() || IdOf(inPath) != 0)
	{
		throw NetError("the entity template '" + inPath + "' or its id is listed already");
	}
	Listed().push_back({inId, inPath, inMayComeFromClients});
}

int EntityTemplates::IdOf(const std::string& inPath)
{
	const ListedTemplate* found = FindListed([&](const ListedTemplate& inListed) { return inListed.Path == inPath; });
	return found != nullptr ? found->Id : 0;
}

const std::string& EntityTemplates::PathOf(int inId)
{
	static const std::string none;
	const ListedTemplate* found = FindListed([&](const ListedTemplate& inListed) { return inListed.Id == inId; });
	return found != nullptr ? found->Path : none;
}

bool EntityTemplates::MayComeFromClients(int inId)
{
	const ListedTemplate* found = FindListed([&](const ListedTemplate& inListed) { return inListed.Id == inId; });
	return found != nullptr && found->MayComeFromClients;
}

} // namespace engine
