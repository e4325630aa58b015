#pragma once

// The tutorial's prompts, which the server sends and the client's player answers.
class NetTutorialEventListener
{
public:
	enum class TutorialMessageType : int
	{
		Welcome = 0,
		MoveToSafe = 1,
		CopIsComing = 2,
		ShootButton = 3,
		DrillSafe = 4,
		MoveNearSafeHeister = 5,
		DrillPlanted = 6,
		DrillSecure = 7,
		SafeIsOpen = 8,
		PlayAsCop = 9,
		CopObjective = 10,
		MoveNearSafeCop = 11,
		DefendSafe = 12,
		SafeSecured = 13,
		Basics = 14,
		RememberSafes = 15
	};

	static void SendTutorialMessageEventToClients(TutorialMessageType inType);
};
