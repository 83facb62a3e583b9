#include "game/common/ui/widgets/rich_text_links.h"

#include "engine/data/type_registry.h"
#include "engine/input/dispatch.h"
#include "engine/text/text.h"
#include "foundation/logging/logging.h"
#include "game/account/model/forum_utility.h"
#include "game/core/records/pellory_config.h"
#include "game/realm/ui/realm_link_message_parser.h"
#include "net/remote_client_configuration.h"
#include "platform/device/url_opener.h"
#include "runtime/fields.h"

namespace Pellory {

std::vector<RichTextLinkUtility::LinkRect> RichTextLinkUtility::GetLinkRects(const TextLayout& layout) {
    std::vector<LinkRect> rects;
    for (const TextLink& link : layout.Links()) {
        const int end = link.start + link.length;
        const bool isCutOff = end > layout.CharacterCount();
        if (isCutOff)
            continue;
        // A link that continues in a second line has no single rectangle, so it is left out.
        const std::vector<Rect> boxes = layout.BoxesOf(link.start, end);
        if (boxes.size() == 1)
            rects.push_back({link.id, boxes.front()});
    }
    return rects;
}

void RichTextHtmlLinkInterpreter::OnPointerClick(const PointerEvent& event) {
    const std::optional<TextLink> link = text->LinkAt(event.position, event.pressHit.camera);
    // The parent nodes handle taps beside links, and taps on links to places in the city.
    if (!link || link->id.starts_with(RealmLinkMessageParser::LINK_ID_PREFIX))
        return Dispatch<IClickHandler>(FindHandlerNode<IClickHandler>(Node().Parent()), &IClickHandler::OnPointerClick,
                                       event);
    if (!link->id.starts_with("http://") && !link->id.starts_with("https://"))
        return Logging::LogError("Invalid link detected {0}", link->id);
    // `OpenForum` signs the player in, if the forum is available. The link then opens its own page there.
    const std::string& forum = PelloryConfig::Instance().ServerConfiguration()->forumWeburl;
    if (!forum.empty() && link->id.starts_with(forum))
        ForumUtility::OpenForum();
    UrlOpener::Open(link->id);
}

void RichTextHtmlLinkInterpreter::Describe(Fields<RichTextHtmlLinkInterpreter>& fields) {
    fields.Add("text", &RichTextHtmlLinkInterpreter::text);
}

const Registration richTextLinks([](TypeRegistry& types) { types.Add<RichTextHtmlLinkInterpreter>(); });

} // namespace Pellory
