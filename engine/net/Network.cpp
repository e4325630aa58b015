#include "engine/net/Network.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/net/Connection.h"
#include "engine/net/EntityRegistry.h"
#include "engine/net/NetEntity.h"
#include "engine/net/NetListener.h"
#include "engine/net/Session.h"

#include <memory>
#include <utility>

namespace engine
{

namespace
{

// Starts and ends are queued until the next frame.
struct Control
{
	NetworkSetup Setup;
	std::vector<std::function<void()>> Orders;
	std::unique_ptr<Session> Running;
	Ref<SceneObject> GlobalBehaviours;
};

Control& TheControl()
{
	// Never destroyed: a process may end while its network runs, and a session needs globals that are gone by then.
	static auto* control = new Control;
	return *control;
}

void End()
{
	Control& control = TheControl();
	control.Running = nullptr;
	if (control.GlobalBehaviours)
	{
		control.GlobalBehaviours->Destroy();
	}
	if (control.Setup.EnvironmentReset)
	{
		control.Setup.EnvironmentReset();
	}
}

void CreateGlobalBehaviours(Control& outControl)
{
	SceneObject& behaviours = SceneObject::Create("Network");
	behaviours.SurviveSceneLoads();
	outControl.GlobalBehaviours = behaviours;
	for (const std::string& name : outControl.Setup.GlobalBehaviours)
	{
		const ComponentType* type = ComponentType::Find(name);
		if (type == nullptr)
		{
			throw NetError("there is no component class '" + name + "'");
		}
		behaviours.AddComponent(*type);
	}
}

void Start(const std::function<std::unique_ptr<Transport>()>& inOpen, bool inIsServer)
{
	Control& control = TheControl();
	if (control.Running != nullptr)
	{
		throw NetError("the network is already running");
	}
	std::unique_ptr<Transport> transport;
	try
	{
		NetTypes::Clear();
		TokenRegistry::Clear();
		if (control.Setup.EnvironmentSetup)
		{
			control.Setup.EnvironmentSetup();
		}
		CreateGlobalBehaviours(control);
		NetListener::ForEach([](NetListener& inListener) { inListener.StartBegin(); });
		transport = inOpen();
	}
	catch (const std::exception& error)
	{
		Log::Exception("the start of the network", error);
	}
	if (transport == nullptr)
	{
		NetListener::ForEach([](NetListener& inListener) { inListener.StartFailed(); });
		End();
		return;
	}
	control.Running = std::make_unique<Session>(std::move(transport), inIsServer, control.Setup);
	NetListener::ForEach([](NetListener& inListener) { inListener.StartDone(); });
}

Session& Running()
{
	if (Session::Get() == nullptr)
	{
		throw NetError("the network is not running");
	}
	return *Session::Get();
}

NetEntity& AttachNew(SceneObject* inObject, int inTemplateId, TokenHandle inToken)
{
	NetEntity* entity = inObject != nullptr ? inObject->GetComponent<NetEntity>() : nullptr;
	if (entity == nullptr || inTemplateId == 0)
	{
		if (inObject != nullptr)
		{
			inObject->Destroy();
		}
		throw NetError("the object has no NetEntity, or its template is not registered");
	}
	entity->SetTemplateId(inTemplateId);
	entity->Attach(std::move(inToken));
	return *entity;
}

} // namespace

void Network::SetUp(NetworkSetup inSetup)
{
	TheControl().Setup = std::move(inSetup);
}

void Network::StartServer(const EndPoint& inLocal, int inMaxClients)
{
	StartWithTransport([=] { return Transport::Open(inLocal, inMaxClients, true); }, true);
}

void Network::StartClient(const EndPoint& inLocal)
{
	StartWithTransport([=] { return Transport::Open(inLocal, 1, false); }, false);
}

void Network::StartWithTransport(std::function<std::unique_ptr<Transport>()> inOpen, bool inIsServer)
{
	TheControl().Orders.push_back([=] { Start(inOpen, inIsServer); });
}

void Network::Connect(const EndPoint& inServer, TokenHandle inToken)
{
	Running().Connect(inServer, std::move(inToken));
}

void Network::Shutdown()
{
	TheControl().Orders.push_back([] {
		if (IsRunning())
		{
			NetListener::ForEach([](NetListener& inListener) { inListener.ShutdownBegin(); });
			End();
		}
	});
}

bool Network::IsRunning()
{
	return Session::Get() != nullptr;
}

bool Network::IsServer()
{
	return IsRunning() && Session::Get()->IsServer();
}

bool Network::IsClient()
{
	return IsRunning() && !Session::Get()->IsServer();
}

bool Network::IsConnected()
{
	return Server() != nullptr;
}

EndPoint Network::LocalEndPoint()
{
	return IsRunning() ? Session::Get()->GetTransport().LocalEndPoint() : EndPoint();
}

std::uint64_t Network::BytesSent()
{
	return IsRunning() ? Session::Get()->GetTransport().BytesSent() : 0;
}

void Network::Accept(const EndPoint& inClient, TokenHandle inToken)
{
	Running().Answer(inClient, true, std::move(inToken));
}

void Network::Refuse(const EndPoint& inClient, TokenHandle inToken)
{
	Running().Answer(inClient, false, std::move(inToken));
}

Connection* Network::Server()
{
	return IsRunning() ? Session::Get()->Server() : nullptr;
}

std::vector<Connection*> Network::Clients()
{
	return IsRunning() ? Session::Get()->Clients() : std::vector<Connection*>();
}

int Network::ServerFrame()
{
	return IsRunning() ? Session::Get()->ServerFrame() : 0;
}

void Network::Send(const Pooled<NetEvent>& inEvent)
{
	if (IsRunning())
	{
		Session::Get()->Events().Send(inEvent);
	}
}

NetEntity& Network::Instantiate(int inTemplateId, TokenHandle inToken)
{
	const Template source = Template::Load(EntityTemplates::PathOf(inTemplateId));
	return AttachNew(source.Instantiate(), inTemplateId, std::move(inToken));
}

NetEntity& Network::Instantiate(const Template& inTemplate, TokenHandle inToken)
{
	return AttachNew(inTemplate.Instantiate(), EntityTemplates::IdOf(inTemplate.Path()), std::move(inToken));
}

NetEntity& Network::Instantiate(const Template& inTemplate, TokenHandle inToken, const Vector3& inPosition,
                                const Quaternion& inRotation)
{
	return AttachNew(inTemplate.Instantiate(inPosition, inRotation), EntityTemplates::IdOf(inTemplate.Path()),
	                 std::move(inToken));
}

void Network::Destroy(SceneObject& inObject)
{
	if (NetEntity* entity = inObject.GetComponent<NetEntity>())
	{
		entity->Detach();
	}
	inObject.Destroy();
}

const std::vector<NetEntity*>& Network::Entities()
{
	return EntityRegistry::All();
}

void Network::LoadScene(const std::string& inName)
{
	if (!Running().IsServer())
	{
		throw NetError("only the server can load a scene for all clients");
	}
	Running().Scenes().Load(inName);
}

namespace
{

// Logs exceptions, so that the frame goes on: no data from outside may end a server.
void Guard(const char* inWhat, const std::function<void()>& inCall)
{
	try
	{
		inCall();
	}
	catch (const std::exception& error)
	{
		Log::Exception(inWhat, error);
	}
}

} // namespace

void Network::Receive()
{
	for (const std::function<void()>& order : std::exchange(TheControl().Orders, {}))
	{
		Guard("the network's start or end", order);
	}
	if (IsRunning())
	{
		Guard("receiving", [] { Session::Get()->Receive(); });
	}
}

void Network::Publish()
{
	if (IsRunning())
	{
		Guard("publishing", [] { Session::Get()->Publish(); });
	}
}

void Network::HandleStall(double inMissedSeconds)
{
	if (IsRunning())
	{
		Session::Get()->HandleStall(inMissedSeconds);
	}
}

} // namespace engine
