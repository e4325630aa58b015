#include "game/core/messages/DataConnector.h"

std::map<Messages, std::any>& DataConnector::EventTable()
{
	static std::map<Messages, std::any> table;
	return table;
}
