#pragma once

// Chooses the best players of a match and shows them to everybody.
class MostValuablePlayerLoader
{
public:
	static void SendMostValuablePlayerMessage() {}
};
