#include "engine/net/SceneSync.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/net/BitStream.h"
#include "engine/net/NetEntity.h"
#include "engine/net/NetListener.h"
#include "engine/net/Session.h"

namespace engine
{

namespace
{

constexpr int LOAD_NUMBER_BITS = 16;

} // namespace

SceneSync::SceneSync(Session& inSession) : m_Session(inSession)
{
	Scenes::OnBuilt.Add(this, &SceneSync::HandleBuilt);
	Scenes::OnLoaded.Add(this, &SceneSync::HandleSceneReady);
}

void SceneSync::Load(const std::string& inName)
{
	m_Session.Setup().GetSceneIndex(inName); // throws if clients don't know the scene
	if (!Scenes::HasFile(inName))
	{
		throw NetError("there is no scene '" + inName + "'");
	}
	m_LoadNumber = m_LoadNumber % ((1 << LOAD_NUMBER_BITS) - 1) + 1;
	Begin(inName);
	for (Link* link : m_Session.OpenLinks())
	{
		m_Session.Entities().Close(*link);
		SendLoad(*link);
	}
}

void SceneSync::Greet(Link& outLink)
{
	if (m_LoadNumber == 0)
	{
		m_Session.Entities().Open(outLink);
	}
	else
	{
		SendLoad(outLink);
	}
}

void SceneSync::SendLoad(Link& outLink) const
{
	BitWriter message = Session::StartMessage(MessageKind::LoadScene);
	message.WriteBits(static_cast<std::uint32_t>(m_LoadNumber), LOAD_NUMBER_BITS);
	message.WriteInt(m_Session.Setup().GetSceneIndex(m_Name));
	outLink.Messages().Send(message);
}

void SceneSync::Begin(const std::string& inName)
{
	m_Name = inName;
	m_IsLoading = true;
	m_Entities.clear();
	NetListener::ForEach([&](NetListener& inListener) { inListener.SceneLoadLocalBegin(inName); });
	Scenes::Load(inName);
}

void SceneSync::HandleLoad(Link& inLink, BitReader& inMessage)
{
	const int number = static_cast<int>(inMessage.ReadBits(LOAD_NUMBER_BITS));
	const int index = inMessage.ReadInt();
	inLink.RemoteStates().Clear();
	m_LoadNumber = number;
	m_Session.CallLater([this, number, index] {
		// A slow client may receive two loads in one frame. Only the last one is carried out.
		if (number != m_LoadNumber)
		{
			return;
		}
		m_Session.Entities().HandleEnd(nullptr);
		try
		{
			Begin(m_Session.Setup().GetSceneName(index));
		}
		catch (const std::exception& error)
		{
			Log::Exception("the server's scene " + std::to_string(index), error);
		}
	});
}

void SceneSync::HandleLoaded(Link& inLink, BitReader& inMessage)
{
	const int number = static_cast<int>(inMessage.ReadBits(LOAD_NUMBER_BITS));
	// The client may have finished a scene that has been replaced since.
	if (number != m_LoadNumber || inLink.Entities().IsOpen)
	{
		return;
	}
	m_Session.Entities().Open(inLink);
	m_Session.CallLater([client = Ref<Connection>(inLink.Connection())] {
		if (client)
		{
			NetListener::ForEach([&](NetListener& inListener) { inListener.SceneLoadRemoteDone(*client); });
		}
	});
}

void SceneSync::HandleBuilt(Scene& inScene)
{
	if (!m_IsLoading || inScene.Name() != m_Name)
	{
		return;
	}
	for (const SceneObject* root : inScene.Roots())
	{
		for (NetEntity* entity : root->GetComponentsInChildren<NetEntity>(true))
		{
			entity->SetSceneIndex(static_cast<int>(m_Entities.size()));
			m_Entities.emplace_back(entity);
		}
	}
}

void SceneSync::HandleSceneReady(const std::string& inName)
{
	if (!m_IsLoading || inName != m_Name)
	{
		return;
	}
	m_IsLoading = false;
	const std::vector<Ref<NetEntity>> entities = m_Entities;
	for (const Ref<NetEntity>& entity : entities)
	{
		if (entity && entity->IsAwake())
		{
			HandleAwake(*entity);
		}
	}
	NetListener::ForEach([&](NetListener& inListener) { inListener.SceneLoadLocalDone(inName); });
	if (!m_Session.IsServer())
	{
		BitWriter message = Session::StartMessage(MessageKind::SceneLoaded);
		message.WriteBits(static_cast<std::uint32_t>(m_LoadNumber), LOAD_NUMBER_BITS);
		for (Link* link : m_Session.OpenLinks())
		{
			link->SetSceneLoadedMessage(link->Messages().Send(message));
		}
	}
}

bool SceneSync::IsLoading(const Link& inServer) const
{
	// The server loads a scene within one frame, and acknowledges nothing before that is done.
	return m_IsLoading || !inServer.IsSceneLoadAcknowledged();
}

NetEntity* SceneSync::Entity(int inIndex) const
{
	return static_cast<std::size_t>(inIndex) < m_Entities.size() ? m_Entities[static_cast<std::size_t>(inIndex)].Get()
	                                                             : nullptr;
}

void SceneSync::HandleAwake(NetEntity& outEntity)
{
	// Called when the entity is first active: with its scene, or later.
	if (m_Session.IsServer() && !m_IsLoading && !outEntity.Holder().IsDestroyed())
	{
		outEntity.Attach();
	}
}

} // namespace engine
