#include "tests/support/SampleNetwork.h"

#include "engine/animation/Animator.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "tests/support/LocalNetwork.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <stdexcept>

using namespace engine;

namespace
{

const Registration<SampleWalker> WALKER_CLASS("SampleWalker");
const Registration<SampleListener> LISTENER_CLASS("SampleListener");

TypeKey Key(std::uint8_t inNumber)
{
	TypeKey key{};
	key[0] = inNumber;
	return key;
}

template <class T>
std::unique_ptr<NetObject> Make()
{
	return std::make_unique<T>();
}

void Dispatch(NetEvent& inEvent, Component& inListener)
{
	if (auto* listener = dynamic_cast<SampleListener*>(&inListener))
	{
		listener->HandleEvent(inEvent);
	}
	if (auto* walker = dynamic_cast<SampleWalker*>(&inListener))
	{
		walker->HandleEvent(dynamic_cast<SampleEvent&>(inEvent));
	}
}

void WriteFile(const std::string& inPath, const std::string& inText)
{
	const std::filesystem::path path = std::filesystem::path(Storage::Folder()) / inPath;
	std::filesystem::create_directories(path.parent_path());
	std::ofstream(path) << inText;
}

} // namespace

std::string SampleToken::TextOf(const TokenHandle& inToken)
{
	const auto* token = dynamic_cast<const SampleToken*>(inToken.get());
	return token != nullptr ? token->Text : "";
}

const NetType& SampleState::Meta()
{
	static const NetType meta(
	    {.Id = 1,
	     .Key = Key(1),
	     .Name = "SampleState",
	     .Kind = NetType::Kind::State,
	     .Object = typeid(SampleState),
	     .Make = &Make<SampleState>,
	     .Properties = {Property::Vector("Position", -1024, 1024, 0.001f).Interpolated(3).WithPriority(10),
	                    Property::Float("Yaw", -360, 360, 0.01f).Angle().Interpolated(10).To(Receivers::ProxiesOnly),
	                    Property::Integer("Health", 0, 100), Property::Bool("IsDead"),
	                    Property::String("Name", TextEncoding::Utf8),
	                    Property::Integer("Secret").To(Receivers::ControllerOnly), Property::Token("Badge"),
	                    Property::Transform("Place", FloatCompression::Range(-1024, 1024, 0.001f), {}).Interpolated(2),
	                    Property::Bool("Crouch").AnimatorParameter().To(Receivers::ProxiesOnly),
	                    Property::Quaternion("Aim")}});
	return meta;
}

const NetType& SampleInput::Meta()
{
	static const NetType meta({.Id = 3,
	                           .Key = Key(3),
	                           .Name = "SampleInput",
	                           .Kind = NetType::Kind::Object,
	                           .Object = typeid(SampleInput),
	                           .Make = &Make<SampleInput>,
	                           .Properties = {Property::Float("Value")}});
	return meta;
}

const NetType& SampleCommand::Meta()
{
	static const NetType meta({.Id = 2,
	                           .Key = Key(2),
	                           .Name = "SampleCommand",
	                           .Kind = NetType::Kind::Command,
	                           .Object = typeid(SampleCommand),
	                           .Make = &Make<SampleCommand>,
	                           .Objects = {{&SampleInput::Meta(), "Input"}, {&SampleInput::Meta(), "Result"}}});
	return meta;
}

const NetType& SampleEvent::Meta()
{
	static const NetType meta(
	    {.Id = 4,
	     .Key = Key(4),
	     .Name = "SampleEvent",
	     .Kind = NetType::Kind::Event,
	     .Object = typeid(SampleEvent),
	     .Make = &Make<SampleEvent>,
	     .Properties = {Property::String("Text", TextEncoding::Utf8), Property::Entity("Source"),
	                    Property::Entity("Target").AllowAnyEntity(), Property::Integer("Number", 0, 9)},
	     .GlobalSender = EventSender::Anyone,
	     .EntitySender = EventSender::Controller,
	     .Dispatch = &Dispatch});
	return meta;
}

const NetType& SampleNews::Meta()
{
	static const NetType meta({.Id = 5,
	                           .Key = Key(5),
	                           .Name = "SampleNews",
	                           .Kind = NetType::Kind::Event,
	                           .Object = typeid(SampleNews),
	                           .Make = &Make<SampleNews>,
	                           .Properties = {Property::String("Text", TextEncoding::Utf8)},
	                           .GlobalSender = EventSender::ServerOnly,
	                           .Dispatch = &Dispatch});
	return meta;
}

Pooled<SampleEvent> SampleEvent::Create(EventTargets inTargets, const std::string& inText,
                                        engine::Reliability inReliability)
{
	Pooled<SampleEvent> event = Pooled<SampleEvent>::Take(Meta());
	event->SetTargets(inTargets);
	event->SetReliability(inReliability);
	event->SetText(TEXT, inText);
	return event;
}

void SampleWalker::Attached()
{
	Notes.emplace_back(Entity().HasControl() ? "attached with control" : "attached");
	State()->Transform(SampleState::PLACE).SetObject(&Holder());
	State()->SetAnimator(GetComponent<Animator>());
	if (!Entity().IsOwner())
	{
		State()->AddCallback("Health", this, &SampleWalker::NoteHealth);
		State()->AddCallback("IsDead", this, &SampleWalker::NoteDeath);
	}
}

void SampleWalker::Detached()
{
	Notes.emplace_back("detached");
}

void SampleWalker::NoteDeath()
{
	// Both come in one update: neither callback may see the old value of the other.
	Notes.push_back("dead at health " + std::to_string(State()->Integer(SampleState::HEALTH)));
}

void SampleWalker::SimulateOwner()
{
	if (IsWalking)
	{
		// 4 m/s around a circle with a radius of 5 m.
		Angle += 0.8f / Network::STEPS_PER_SECOND;
		State()->SetVector(SampleState::POSITION, {5.0f * std::cos(Angle), 0.0f, 5.0f * std::sin(Angle)});
		State()->SetFloat(SampleState::YAW, std::fmod(Angle * 57.3f, 360.0f));
		Holder().SetPosition(State()->Vector(SampleState::POSITION));
	}
}

void SampleWalker::SimulateController()
{
	if (QueuesCommands)
	{
		const Pooled<SampleCommand> command = Pooled<SampleCommand>::Take(SampleCommand::Meta());
		LastInput += 1.0f;
		command->InputObject().SetFloat(0, LastInput);
		Entity().QueueInput(command->InputObject());
	}
}

void SampleWalker::ExecuteCommand(NetCommand& inCommand, bool inIsReset)
{
	const float input = inCommand.InputObject().Float(0);
	if (inIsReset)
	{
		++Answered;
		if (inCommand.ResultObject().Float(0) != input * 2.0f)
		{
			throw std::logic_error("the result of another command");
		}
		return;
	}
	++Executed;
	LastInput = input;
	LastCommandFrame = inCommand.ServerFrame();
	inCommand.ResultObject().SetFloat(0, input * 2.0f);
}

void SampleWalker::HandleEvent(SampleEvent& inEvent)
{
	Notes.push_back("event " + inEvent.Text(SampleEvent::TEXT).Text());
}

void SampleListener::StartBegin()
{
	TokenRegistry::Register<SampleToken>();
}

void SampleListener::ConnectRequest(const EndPoint& inEndPoint, const TokenHandle& inToken)
{
	const std::string name = SampleToken::TextOf(inToken);
	if (name == "stranger")
	{
		Network::Refuse(inEndPoint, std::make_shared<SampleToken>("we do not know you"));
	}
	else if (name != "nobody")
	{
		Network::Accept(inEndPoint, std::make_shared<SampleToken>("welcome " + name));
	}
}

void SampleListener::ConnectRefused(const EndPoint&, const TokenHandle& inToken)
{
	Notes.push_back("refused: " + SampleToken::TextOf(inToken));
}

void SampleListener::Connected(Connection& inConnection)
{
	Notes.push_back("connected " + SampleToken::TextOf(inConnection.ConnectToken()) + ": " +
	                SampleToken::TextOf(inConnection.AcceptToken()));
}

void SampleListener::Disconnected(Connection& inConnection)
{
	Notes.push_back("disconnected " + SampleToken::TextOf(inConnection.ConnectToken()) + ": " +
	                SampleToken::TextOf(inConnection.DisconnectToken()));
}

void SampleListener::SceneLoadRemoteDone(Connection& inClient)
{
	Notes.push_back("there: " + SampleToken::TextOf(inClient.ConnectToken()));
}

void SampleListener::HandleEvent(const NetEvent& inEvent)
{
	const std::string from =
	    inEvent.RaisedBy() != nullptr ? SampleToken::TextOf(inEvent.RaisedBy()->ConnectToken()) : "here";
	Notes.push_back(inEvent.Type().Name() + " " + inEvent.Text(0).Text() + " from " + from);
	if (OnEvent)
	{
		OnEvent(inEvent);
	}
}

SampleListener& SampleListener::Get()
{
	return *FindComponent<SampleListener>();
}

bool SampleListener::Has(const std::string& inNote) const
{
	return Count(inNote) > 0;
}

int SampleListener::Count(const std::string& inNote) const
{
	return static_cast<int>(std::count(Notes.begin(), Notes.end(), inNote));
}

namespace SampleNetwork
{

void SetUp()
{
	const std::string walker = R"(<NetEntity State="SampleState"/><Animator Controller="Walker"/><SampleWalker/>)";
	WriteFile("Walker.animator",
	          R"(<Controller><Bool Name="Crouch"/><Layer Name="Base"><State Name="Walk"/></Layer></Controller>)");
	WriteFile("templates/Walker.xml", "<Object name=\"Walker\">" + walker + "</Object>");
	WriteFile("templates/Missile.xml", "<Object name=\"Missile\">" + walker + "</Object>");
	WriteFile("scenes/Yard.xml", "<Scene><Object name=\"First\">" + walker +
	                                 "</Object><Object name=\"Group\"><Object name=\"Second\">" + walker +
	                                 "</Object></Object></Scene>");
	WriteFile("scenes/Field.xml", "<Scene><Object name=\"Only\">" + walker + "</Object></Scene>");
	Resources::SetDataFolder(Storage::Folder());
	if (EntityTemplates::IdOf("Walker") == 0)
	{
		EntityTemplates::Register(WALKER, "Walker");
		EntityTemplates::Register(MISSILE, "Missile", true);
	}
	const std::vector<std::string> scenes = {"Yard", "Field"};
	Network::SetUp({.EnvironmentSetup =
	                    [] {
		                    for (const NetType* type : {&SampleState::Meta(), &SampleCommand::Meta(),
		                                                &SampleEvent::Meta(), &SampleNews::Meta()})
		                    {
			                    NetTypes::Register(*type);
		                    }
	                    },
	                .GetSceneIndex =
	                    [=](const std::string& inName) {
		                    const auto found = std::find(scenes.begin(), scenes.end(), inName);
		                    return found != scenes.end() ? static_cast<int>(found - scenes.begin())
		                                                 : throw std::out_of_range(inName);
	                    },
	                .GetSceneName = [=](int inIndex) { return scenes.at(static_cast<std::size_t>(inIndex)); },
	                .GlobalBehaviours = {"SampleListener"}});
}

void Connect(const Board& inBoard, const std::string& inName, const std::string& inPortKey)
{
	const EndPoint server = LocalNetwork::StartClient(inBoard, inPortKey);
	Network::Connect(server, std::make_shared<SampleToken>(inName));
}

SampleWalker* FindWalker(const std::string& inTokenText)
{
	for (const NetEntity* entity : Network::Entities())
	{
		if (SampleToken::TextOf(entity->AttachToken()) == inTokenText)
		{
			return entity->GetComponent<SampleWalker>();
		}
	}
	return nullptr;
}

} // namespace SampleNetwork
