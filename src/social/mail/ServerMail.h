#pragma once

#include "protocol/mail.pb.h"
#include "social/mail/MailData.h"

// A letter that the makers have sent through the game's server.
class ServerMail : public MailData {
public:
    explicit ServerMail(QuorraKit::Network::API::Protocol::Mail mail);

    const std::string& MailID() const { return m_Mail_.mail_id(); }
    // The web address of its picture; empty for the usual one.
    const std::string& MailImageUrl() const { return m_Mail_.img_url(); }
    std::string GetID() const override { return "Server_" + MailID(); }
    std::string GetTitle() const override;
    std::string GetContent() const override;
    std::vector<ResData> GetRewards() const override { return rewards_; }
    std::string ButtonTextKey() const override;
    bool HasLink() const override { return !m_Mail_.link().empty(); }
    void Jump2Link() const override;

private:
    const QuorraKit::Network::API::Protocol::Mail::MailInfo& Words() const;

    QuorraKit::Network::API::Protocol::Mail m_Mail_;
    std::vector<ResData> rewards_;  // Those that this game knows.
};
