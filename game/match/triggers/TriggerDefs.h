#pragma once

// Messages between objects of a level.
namespace TriggerDefs
{

enum class Message : int
{
	On = 0,
	Off = 1,
	Toggle = 2,
	Oneshot = 3,
	TriggerEnter = 4,
	TriggerLeave = 5,
	Enable = 6,
	Disable = 7,
	StandBy = 8
};

enum class MessageType : int
{
	ServerAndClient = 0,
	ServerOnly = 1
};

} // namespace TriggerDefs
