#pragma once

// One of the four people of the local social network, who are each other's friends.
struct LocalMember {
    const char *id, *name;
    const char* face;  // The part of the sign-in window that shows the member.
};
inline constexpr LocalMember localMembers[] = {
    {"mia", "Mia", "Fox"}, {"leo", "Leo", "Panda"}, {"nora", "Nora", "Cat"}, {"finn", "Finn", "Rabbit"}};
