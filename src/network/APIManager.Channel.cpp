#include "network/APIManager.h"
#include "engine/system/Pending.h"

void APIManager::InitWebsocket() { Pending("APIManager::InitWebsocket"); }
void APIManager::CloseWebsocket() { Pending("APIManager::CloseWebsocket"); }
bool APIManager::WebsocketConnted() const { return Pending("APIManager::WebsocketConnted", false); }
void APIManager::Listen(std::shared_ptr<Message> push, Answered pushed) { Pending("APIManager::OnPush"); }

Routine APIManager::SendOverWebsocket(std::shared_ptr<Question> question) {
    Pending("APIManager::SendOverWebsocket");
    co_return;
}
