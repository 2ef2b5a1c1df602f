/** Jest cannot import late; there it is a late `require`. */
module.exports = ({ template }) => ({
  visitor: {
    Import({ parentPath }) {
      const [source] = parentPath.node.arguments;
      parentPath.replaceWith(
        template.expression.ast`Promise.resolve().then(() => require(${source}))`,
      );
    },
  },
});
