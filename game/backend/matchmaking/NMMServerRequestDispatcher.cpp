#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"

engine::Task NMMServerRequestDispatcher::SendRedeemTicketRequest(std::string, std::string, std::string, std::string,
                                                                 std::shared_ptr<NMMRedeemTicketResultHolder> outResult)
{
	co_await engine::NextFrame();
	outResult->m_Failed = true;
}
