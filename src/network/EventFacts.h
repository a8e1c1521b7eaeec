#pragma once

namespace QuorraKit::Network::API::Protocol {
class BiEvent_Common;
}

// What the server wants to know with each event: who the player is, and on what kind of device he plays. All
// but the event's number.
QuorraKit::Network::API::Protocol::BiEvent_Common EventFacts();
